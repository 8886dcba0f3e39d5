import { accessSync, chmodSync, constants, existsSync, mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

/** A file that is being written. It has one name per folder, because nothing else happens until it is whole. */
export const DRAFT = '.draft'

/** Replaces a file in one step: whatever happens meanwhile, the old content stands there or the new one. */
export function replaceFile(path: string, content: string | Buffer): void {
  // A rename would replace even a file that must not be written to.
  if (existsSync(path)) accessSync(path, constants.W_OK)
  const draft = join(dirname(path), DRAFT)
  insist(() => rmSync(draft, { force: true }))
  try {
    writeFileSync(draft, content, { mode: 0o600, flush: true })
    move(draft, path)
  } catch (error) {
    rmSync(draft, { force: true })
    throw error
  }
}

/** Gives a file or a folder another place or name. */
export const move = (path: string, newPath: string): void => insist(() => renameSync(path, newPath))

/** Makes sure that there is such a folder, and that it is open to its owner only. */
export function makeFolder(path: string): void {
  mkdirSync(path, { recursive: true, mode: 0o700 })
  closeToOthers(path)
}

/** Closes a folder to other users, and with it all files in it, whatever their rights. */
export function closeToOthers(folder: string): void {
  try {
    chmodSync(folder, 0o700)
  } catch (error) {
    console.warn(`⚠️ A pasta continua aberta a outros usuários: ${folder}:`, (error as Error).message)
  }
}

const passing = new Set(['EPERM', 'EACCES', 'EBUSY'])
const PAUSES_MS = [10, 20, 40, 80, 150, 300, 400]

/** Tries for a second: on Windows a virus scanner holds what is new, and nobody can move or remove it meanwhile. */
export function insist<T>(action: () => T): T {
  for (const pause of PAUSES_MS) {
    try {
      return action()
    } catch (error) {
      if (!passing.has((error as NodeJS.ErrnoException).code ?? '')) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pause)
    }
  }
  return action()
}
