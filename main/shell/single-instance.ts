import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { applicationFolderPath, contentOf, writeJson } from '../storage/index.ts'
import { onQuit, quit } from './quit.ts'
import { openServer, serverAddress } from './server.ts'

const SQLITE_BUSY = 5
const SHOW_TIMEOUT_MS = 10_000

/** Holds the address of the running copy. */
const contactPath = () => join(applicationFolderPath(), 'running.json')

/** True for the only copy that runs for this user. */
export async function requestSingleInstanceLock(onSecondStart: () => void): Promise<boolean> {
  mkdirSync(applicationFolderPath(), { recursive: true, mode: 0o700 })
  if (!takeLock()) return false
  await openServer(onSecondStart)
  leaveContact()
  endOnSignals()
  return true
}

/** Leaves the address for a second start. Nothing else needs it, so a full disk keeps nobody from starting. */
function leaveContact(): void {
  onQuit(() => rmSync(contactPath(), { force: true }))
  try {
    writeJson(contactPath(), serverAddress())
  } catch (error) {
    console.error('❌ Uma segunda abertura não encontrará esta janela:', error)
  }
}

function endOnSignals(): void {
  // Node.js forgets that `nohup` had the end of the connection ignored; what `nohup` starts has no terminal.
  const hasTerminal = process.stdout.isTTY || process.stderr.isTTY
  const ignore = () => {}
  for (const [signal, act] of Object.entries({ SIGINT: quit, SIGTERM: quit, SIGHUP: hasTerminal ? quit : ignore })) {
    process.on(signal, act)
    onQuit(() => void process.off(signal, act))
  }
}

/** The system gives a database's write lock to one process only, and takes it back however that process ends. */
function takeLock(): boolean {
  const database = new DatabaseSync(join(applicationFolderPath(), 'lock'))
  onQuit(() => database.close())
  try {
    database.exec('PRAGMA journal_mode = MEMORY; BEGIN IMMEDIATE')
    return true
  } catch (error) {
    if ((error as { errcode?: number }).errcode === SQLITE_BUSY) return false
    throw error
  }
}

/** Has the running copy show its window, and tells whether it has answered. */
export async function showRunningCopy(): Promise<boolean> {
  try {
    const address = contentOf(contactPath())
    // A copy that has only just started has left no address yet; its window comes without being asked for.
    if (!address) return false
    const { ok } = await fetch(`${address}show`, { method: 'POST', signal: AbortSignal.timeout(SHOW_TIMEOUT_MS) })
    return ok
  } catch (error) {
    console.warn('⚠️ A janela já aberta não pôde ser chamada:', error)
    return false
  }
}
