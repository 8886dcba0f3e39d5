import { inflateRawSync } from 'node:zlib'
import { CFB, type DenseWorkSheet, read } from '@e965/xlsx'
import { rowsOf, telephonesIn } from '../../../../shared/telephones.ts'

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

/** Runs in a process of its own. */
export default function phoneNumbers(workbook: Buffer): string[] {
  const { SheetNames, Sheets } = read(workbook, { type: 'buffer', dense: true, sheets: 0, cellFormula: false })
  return telephonesIn(rowsOf(Sheets[SheetNames[0]!] as DenseWorkSheet | undefined))
}
