import { spawn } from 'node:child_process'
import { join } from 'node:path'

const program = join(import.meta.dirname, 'process-of-its-own.ts')
/** The limit for JavaScript's own memory; `process-of-its-own.ts` limits the rest, and the time. */
const MOST_HEAP_MB = 512

interface Options {
  longestMs: number
  /** Hears how much is done, from 0 to 1. */
  tell?: (share: number) => void
}

/** A file from outside that takes more time or memory than it may. */
export class FileTooDemanding extends Error {
  constructor() {
    super('O arquivo exige tempo ou memória demais')
  }
}

/** Reads a file in that process: the default export of a module. */
export type FileReader<T> = (file: Buffer, tell: (share: number) => void) => T | Promise<T>

/** The messages of that process. */
export type ProcessNews<T> = { share: number } | { result: T } | { failure: string }

/**
 * Has a module read a file that nobody has checked, in a process whose time and memory are limited. A thread that runs
 * out of memory may take the whole application with it.
 */
export function inProcess<T>(module: string, file: Buffer, { longestMs, tell }: Options): Promise<Awaited<T>> {
  return new Promise((resolve, reject) => {
    const reader = spawn(process.execPath, [`--max-old-space-size=${MOST_HEAP_MB}`, program, `${longestMs}`, module], {
      stdio: ['pipe', 'ignore', 'ignore', 'ipc'],
      windowsHide: true,
    })
    reader.on('message', (news: ProcessNews<Awaited<T>>) => {
      if ('share' in news) tell?.(news.share)
      else if ('result' in news) resolve(news.result)
      else reject(new Error(news.failure))
    })
    reader.on('error', reject)
    reader.on('close', () => reject(new FileTooDemanding()))
    // It may end before it has read everything; how it ended says enough.
    reader.stdin!.on('error', () => {}).end(file)
  })
}
