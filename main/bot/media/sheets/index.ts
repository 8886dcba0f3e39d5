import { join } from 'node:path'
import { inProcess, roomFor } from '../../util/index.ts'

const reader = join(import.meta.dirname, 'reader.ts')

const room = roomFor(1)

/** The telephones in a workbook's first sheet, as they are written. Strangers send these files, so one at a time is read. */
export const phoneNumbersIn = (workbook: Buffer): Promise<string[]> =>
  room(1, () => inProcess<string[]>(reader, workbook))
