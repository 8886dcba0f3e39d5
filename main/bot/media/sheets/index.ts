import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { roomFor } from '../../util/index.ts'

const program = join(import.meta.dirname, 'reader.ts')
const MOST_MEMORY_MB = 512
const limits = { timeout: 30_000, maxBuffer: 64 * 2 ** 20, windowsHide: true }

const room = roomFor(1)

/**
 * The phone numbers in the first column of a workbook's first sheet, as they are written. Strangers send these files,
 * so one at a time is read, in a process whose time and memory are limited. A thread that runs out of memory may take
 * the whole application with it.
 */
export const phoneNumbersIn = (workbook: Buffer): Promise<string[]> => room(1, () => read(workbook))

async function read(workbook: Buffer): Promise<string[]> {
  const reading = promisify(execFile)(process.execPath, [`--max-old-space-size=${MOST_MEMORY_MB}`, program], limits)
  // It may end before it has read everything; how it ended says enough.
  reading.child.stdin!.on('error', () => {}).end(workbook)
  return JSON.parse((await reading).stdout)
}
