import { Worker } from 'node:worker_threads'
import { after } from '../../../timing.ts'
import { roomFor } from '../room.ts'

const LONGEST_READING_MS = 30_000
const MOST_MEMORY_MB = 512

const room = roomFor(1)

/**
 * The phone numbers in the first column of a workbook's first sheet, as they are written. Strangers send these files,
 * so one at a time is read, in a thread whose time and memory are limited.
 */
export const phoneNumbersIn = (workbook: Buffer): Promise<string[]> => room(1, () => read(workbook))

async function read(workbook: Buffer): Promise<string[]> {
  const reader = new Worker(new URL('./reader.ts', import.meta.url), {
    workerData: workbook,
    resourceLimits: { maxOldGenerationSizeMb: MOST_MEMORY_MB },
  })
  const deadline = after(LONGEST_READING_MS, () => reader.terminate())
  try {
    return await new Promise<string[]>((resolve, reject) => {
      reader.once('message', resolve)
      reader.once('error', reject)
      reader.once('exit', () => reject(new Error('A leitura da planilha foi interrompida')))
    })
  } finally {
    deadline.cancel()
    await reader.terminate()
  }
}
