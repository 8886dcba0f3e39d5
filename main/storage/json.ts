import {
  accessSync,
  chmodSync,
  constants,
  copyFileSync,
  existsSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'

/** Reads a data file; one that holds no JSON is copied aside, because something will replace it. */
export function readJson(path: string): unknown {
  const text = readFileSync(path, 'utf8')
  try {
    return JSON.parse(text)
  } catch {
    keepUnreadable(path)
    // The parser's own message quotes the text, which may hold keys.
    throw new Error(`${path} não contém JSON válido`)
  }
}

/** Replaces a data file in one step: whatever happens meanwhile, the old content stands there or the new one. */
export function writeJson(path: string, value: unknown, indent?: number): void {
  // A rename would replace even a file that must not be written to, or whose content nobody could read and keep.
  if (existsSync(path)) accessSync(path, constants.R_OK | constants.W_OK)
  const draft = `${path}.tmp`
  rmSync(draft, { force: true })
  try {
    writeFileSync(draft, JSON.stringify(value, null, indent), { mode: 0o600, flush: true })
    renameSync(draft, path)
  } catch (error) {
    rmSync(draft, { force: true })
    throw error
  }
}

/** Copies a data file that cannot be read to "<name>.<time>.bak" and says so in the log. */
export function keepUnreadable(path: string): void {
  console.warn(`⚠️ O arquivo não pôde ser lido; seu conteúdo fica guardado em: ${keepCopy(path)}`)
}

/** Named by the file's own time, so that the same content is kept once, however often it is met. */
export function keepCopy(path: string): string {
  const copy = `${path}.${Math.trunc(statSync(path).mtimeMs)}.bak`
  copyFileSync(path, copy)
  chmodSync(copy, 0o600)
  return copy
}
