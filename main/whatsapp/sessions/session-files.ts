import { existsSync } from 'node:fs'
import { readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { readJson } from '../../storage/index.ts'

/** Removes what belongs to an account's pairing with a phone; everything else in its folder stays. */
export async function cleanDirectory(folder: string): Promise<void> {
  if (!existsSync(folder)) return
  try {
    const { belongsToPairing } = await import('../client/index.ts')
    const names = await readdir(folder)
    // The account's own file goes last: as long as it is there, a clean-up that was cut off is done again.
    names.sort((one, other) => Number(one === 'creds.json') - Number(other === 'creds.json'))
    for (const name of names) await cleanEntry(join(folder, name), !belongsToPairing(name))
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

/** What tells the pairing that a folder holds from every other one; nothing where there is none. */
export function pairingIn(folder: string): string | undefined {
  try {
    const { noiseKey } = readJson(join(folder, 'creds.json')) as { noiseKey: { public: { data: string } } }
    return noiseKey.public.data
  } catch {
    return undefined
  }
}
