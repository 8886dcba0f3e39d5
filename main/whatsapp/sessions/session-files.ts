import { existsSync } from 'node:fs'
import { readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'

const kept = new Set([
  'settings.json',
  'followUp.json',
  'avaliacoes.json',
  'agendamento.json',
  'campanhas.json',
  'arquivos',
  'arquivos-followUp',
  'arquivos-campanha',
])

/** The instance's own data, and the copies made of those that could not be read. */
const isKept = (name: string): boolean => kept.has(name.replace(/\.\d+\.bak$/, ''))

/** Removes what the protocol client keeps in an instance's folder; the instance's own data stay. */
export async function cleanDirectory(folder: string): Promise<void> {
  if (!existsSync(folder)) return
  try {
    for (const name of await readdir(folder)) await cleanEntry(join(folder, name), isKept(name))
    console.log(`🧹 Limpeza da pasta concluída: ${folder}`)
  } catch (error) {
    console.error(`❌ A pasta não pôde ser limpa: ${folder}:`, (error as Error).message)
  }
}

async function cleanEntry(path: string, keep: boolean): Promise<void> {
  if (keep) return console.log(`📌 Preservado: ${path}`)
  try {
    await rm(path, { recursive: true })
    console.log(`🗑️ Removido: ${path}`)
  } catch (error) {
    console.warn(`⚠️ Não foi possível remover ${path}:`, (error as Error).message)
  }
}
