import { inflateRawSync } from 'node:zlib'
import { CFB, type DenseWorkSheet, read } from '@e965/xlsx'

let unpackedBytesLeft = 100 * 2 ** 20

/** Stands for the platform's own, which unpacks whatever it is given. */
class InflateRaw {
  bytesRead = 0

  _processChunk(packed: Uint8Array): Buffer {
    const options = { info: true, maxOutputLength: unpackedBytesLeft }
    const { buffer, engine } = inflateRawSync(packed, options) as unknown as Unpacked
    this.bytesRead = engine.bytesWritten
    unpackedBytesLeft -= buffer.length
    return buffer
  }
}

interface Unpacked {
  buffer: Buffer
  engine: { bytesWritten: number }
}

CFB.utils.use_zlib({ InflateRaw })

/** Longer texts are no phone numbers, whatever digits they hold. */
const MOST_LETTERS = 100
const isPhoneNumber = (text: string) => text.length <= MOST_LETTERS && /^\d{10,15}$/.test(text.replace(/\D/g, ''))

/** Runs in a process of its own. */
export default function phoneNumbers(workbook: Buffer): string[] {
  const { SheetNames, Sheets } = read(workbook, { type: 'buffer', dense: true, sheets: 0, cellFormula: false })
  // Whoever made the file numbers its rows: a list of them may be endless and almost empty.
  const rows = Object.values((Sheets[SheetNames[0]!] as DenseWorkSheet | undefined)?.['!data'] ?? [])

  let firstColumn = Infinity
  for (const row of rows) for (const column in row) firstColumn = Math.min(firstColumn, Number(column))

  const cells = rows.map(row => row[firstColumn])
  const texts = cells.flatMap(cell => (cell?.t === 's' ? String(cell.v).trim() : []))
  return texts.filter(isPhoneNumber)
}
