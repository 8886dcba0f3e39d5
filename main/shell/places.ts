import type { Dirent } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { FileFilter, Place } from '../../shared/dialogs.ts'

/** What lies at a path; of a folder, the sub-folders and the files that the filters admit, without hidden ones. */
export async function placeAt(path: string, filters: FileFilter[]): Promise<Place> {
  const found = await stat(path).catch(() => undefined)
  if (!found?.isDirectory()) return { path, kind: found ? 'file' : 'missing' }
  const names = (await readdir(path, { withFileTypes: true })).filter(({ name }) => !name.startsWith('.'))
  const byName = new Intl.Collator('pt-BR', { numeric: true }).compare
  const entries = await Promise.all(
    names.map(async entry => ({ name: entry.name, isFolder: await leadsToFolder(entry) })),
  )
  return {
    path,
    kind: 'folder',
    entries: entries
      .filter(({ name, isFolder }) => isFolder || admits(filters, name))
      .sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || byName(a.name, b.name)),
  }
}

async function leadsToFolder(entry: Dirent): Promise<boolean> {
  if (!entry.isSymbolicLink()) return entry.isDirectory()
  const target = await stat(join(entry.parentPath, entry.name)).catch(() => undefined)
  return target?.isDirectory() ?? false
}

function admits(filters: FileFilter[], fileName: string): boolean {
  const ending = extname(fileName).slice(1).toLowerCase()
  const endings = filters.flatMap(({ extensions }) => extensions)
  return endings.length === 0 || endings.some(admitted => admitted === '*' || admitted.toLowerCase() === ending)
}
