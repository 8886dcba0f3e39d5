import { join } from 'node:path'
import { inProcess, roomFor } from '../../util/index.ts'

/** The module that gives the words of a PDF; it runs in a process of its own. */
export const pdfReader = join(import.meta.dirname, 'reader.ts')

/** The customer waits for his answer meanwhile. */
const LONGEST_READING_MS = 5000
const MOST_LETTERS = 4000

const room = roomFor(1)

/** How a PDF begins, in words; nothing of a scan. Strangers send these files, so one at a time is read. */
export async function beginningOf(pdf: Buffer): Promise<string> {
  try {
    const text = await room(1, () => inProcess<string>(pdfReader, pdf, { longestMs: LONGEST_READING_MS }))
    return text.trim().slice(0, MOST_LETTERS)
  } catch (error) {
    console.log('📄 O texto do PDF não pôde ser guardado:', (error as Error).message)
    return ''
  }
}
