import { join } from 'node:path'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { inProcess, roomFor } from '../util/index.ts'
import { download, whenThereIsRoom } from './download.ts'

const reader = join(import.meta.dirname, 'readers', 'contacts.ts')

/** Strangers may send such files: one at a time is read. */
const room = roomFor(1)

/** The phone numbers in the first column of a workbook's first sheet, as they are written. */
export const phoneNumbersIn = (workbook: Buffer): Promise<string[]> =>
  room(1, () => inProcess<string[]>(reader, workbook))

const MOST_BYTES = 20 * 2 ** 20

/** The same of the sheet that one of the shop's people has sent. */
export const contactsIn = (msg: WaMessage): Promise<string[]> =>
  whenThereIsRoom([msg], async () => phoneNumbersIn(await download(msg, MOST_BYTES)))
