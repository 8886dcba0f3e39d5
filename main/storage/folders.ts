import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { makeFolder, move } from './files.ts'
import { applicationFolderPath } from './paths.ts'

/** Where a folder waits that is to replace another one, and where the replaced one goes. */
const placesOf = (folder: string) => {
  const place = join(applicationFolderPath(), basename(folder))
  return { successor: `${place}.new`, former: `${place}.old` }
}

/** Gives an empty folder to be filled, which `replaceFolder` then puts in the place of the one that is in use. */
export async function startSuccessor(folder: string): Promise<string> {
  await settleFolder(folder)
  const { successor } = placesOf(folder)
  makeFolder(successor)
  return successor
}

/** Gives a folder's place to its successor; when `check` then fails, both are back where they were. */
export function replaceFolder(folder: string, check: () => void): void {
  const { successor, former } = placesOf(folder)
  try {
    if (existsSync(folder)) move(folder, former)
    move(successor, folder)
    check()
  } catch (error) {
    if (!existsSync(successor)) move(folder, successor)
    if (existsSync(former)) move(former, folder)
    throw error
  }
}

/** Removes what a replacement has left. While the successor still waits, the former folder goes back to its place. */
export async function settleFolder(folder: string): Promise<void> {
  const { successor, former } = placesOf(folder)
  if (existsSync(successor) && existsSync(former)) move(former, folder)
  await remove(successor)
  await remove(former)
}

/** Takes a folder out of its place in one step. What cannot be deleted at once goes at the next start. */
export async function removeFolder(folder: string): Promise<void> {
  const { former } = placesOf(randomUUID())
  move(folder, former)
  await remove(former).catch(error => console.error('❌ Pasta ainda não excluída:', error))
}

const remove = (folder: string) => rm(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 50 })
