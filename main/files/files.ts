import { existsSync, readFileSync } from 'node:fs'
import { readdir, readFile, unlink } from 'node:fs/promises'
import { extname, join, parse } from 'node:path'
import type { CallArguments } from '../../shared/channels.ts'
import { getArquivosDir, isPlainFileName, makeFolder, replaceFile } from '../storage/index.ts'

/** The names in the folder of an account's file lists, which is made when it is missing. */
export async function listFiles(instanceId: string): Promise<string[]> {
  try {
    const folder = getArquivosDir(instanceId)
    if (!existsSync(folder)) {
      console.log(`📁 A pasta não existe e está sendo criada: ${folder}`)
      makeFolder(folder)
    }
    return await readdir(folder)
  } catch (error) {
    console.error(`❌ Erro ao ler a pasta de arquivos da instância ${instanceId}:`, error)
    return []
  }
}

/**
 * Copies a file into one of an account's folders, beside others of its name. Null instead of its path where that fails.
 */
export async function copyInto(
  folderOf: (instanceId: string) => string,
  instanceId: string,
  source: string,
  name: string,
): Promise<string | null> {
  try {
    const folder = folderOf(instanceId)
    makeFolder(folder)
    if (!isPlainFileName(name)) throw new Error(`Nome de arquivo inválido: ${JSON.stringify(name)}`)
    const content = await readFile(source)
    const path = placeFor(content, join(folder, name))
    replaceFile(path, content)
    return path
  } catch (error) {
    console.error('❌ Erro ao copiar o arquivo:', error)
    return null
  }
}

/** "preços.pdf", or "preços (2).pdf" while the first name is another file's. */
function placeFor(content: Buffer, path: string): string {
  const { dir, name, ext } = parse(path)
  let place = path
  for (let number = 2; existsSync(place) && !readFileSync(place).equals(content); number++) {
    place = join(dir, `${name} (${number})${ext}`)
  }
  return place
}

/** A name that no other file has; its ending stays, which tells the kind of file. */
export const uniqueName = (source: string): string =>
  `mensagem_${Date.now()}_${Math.random().toString(36).slice(2, 8)}${extname(source)}`

/** Whether there was such a file. */
export async function deleteFile(folder: string, name: string): Promise<boolean> {
  const path = join(folder, name)
  if (!isPlainFileName(name) || !existsSync(path)) {
    console.warn(`⚠️ Arquivo não encontrado para exclusão: ${path}`)
    return false
  }
  await unlink(path)
  console.log(`🗑️ Arquivo excluído: ${path}`)
  return true
}

/** Deletes a list's files, except those that another list names too. Whether there was such a list. */
export async function clearFileList(
  ...[listName, instanceId, lists]: CallArguments<'excluir-lista-e-arquivos'>
): Promise<boolean> {
  if (!lists) throw new Error('As listas de arquivos faltam ou são inválidas.')
  const list = lists.find(({ nome }) => nome === listName)
  if (!list) {
    console.warn(`⚠️ Lista de arquivos não encontrada: ${listName}`)
    return false
  }
  if (!Array.isArray(list.arquivos)) throw new Error(`A lista "${listName}" não traz os seus arquivos.`)
  const neededNames = new Set(lists.filter(({ nome }) => nome !== listName).flatMap(({ arquivos }) => arquivos))
  const folder = getArquivosDir(instanceId)
  for (const name of list.arquivos) if (!neededNames.has(name)) await deleteFile(folder, name)
  console.log(`🗑️ Arquivos da lista "${listName}" excluídos`)
  return true
}
