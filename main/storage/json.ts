import { existsSync, readFileSync, statSync } from 'node:fs'
import { insist, replaceFile } from './files.ts'

export function readJson(path: string): unknown {
  const text = insist(() => readFileSync(path, 'utf8'))
  try {
    // Some editors on Windows put the mark of an encoding before a text.
    return JSON.parse(text.replace(/^\uFEFF/, ''))
  } catch {
    // The parser's own message quotes the text, which may hold keys.
    throw new Error(`${path} não contém JSON válido`)
  }
}

/**
 * What a data file holds; nothing where there is none. A file without JSON is copied aside and counts as none. Raises
 * while something else holds the file: nobody may replace it then.
 */
export function contentOf(path: string): unknown {
  if (!existsSync(path)) return undefined
  try {
    return readJson(path)
  } catch (error) {
    if (isOutOfReach(error)) throw error
    keepUnreadable(path)
    return undefined
  }
}

/** Whether the disk has failed, and not what was read from it: only the disk's own errors have a code. */
export const isOutOfReach = (error: unknown): boolean => Boolean((error as NodeJS.ErrnoException).code)

/** Replaces a data file; what nobody could read there is copied aside first. */
export function writeJson(path: string, value: unknown, indent?: number): void {
  if (existsSync(path) && !isJson(insist(() => readFileSync(path, 'utf8')))) keepUnreadable(path)
  replaceFile(path, JSON.stringify(value, null, indent))
}

function isJson(text: string): boolean {
  try {
    JSON.parse(text)
    return true
  } catch {
    return false
  }
}

/** Copies a data file that cannot be read to "<name>.<time>.bak" and says so in the log. */
export function keepUnreadable(path: string): void {
  console.warn(`⚠️ O arquivo não pôde ser lido; seu conteúdo fica guardado em: ${keepCopy(path)}`)
}

/** Named by the file's own time, so that the same content is kept once, however often it is met. */
export function keepCopy(path: string): string {
  const copy = `${path}.${Math.trunc(statSync(path).mtimeMs)}.bak`
  if (!existsSync(copy)) replaceFile(copy, readFileSync(path))
  return copy
}
