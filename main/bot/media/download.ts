import type { WaMessage } from '../../../shared/whatsapp.ts'
import { getDownloadMediaMessage } from '../../whatsapp/client/index.ts'
import { partOf } from './content.ts'

const files = ['audioMessage', 'imageMessage', 'videoMessage', 'documentMessage'] as const

const MOST_BYTES = 100 * 2 ** 20
const LARGE_BYTES = 20 * 2 ** 20

const announcedBytes = (msg: WaMessage) => Math.max(...files.map(file => Number(partOf(msg, file)?.fileLength) || 0))

/** Whether a message's file weighs on the computer: until a model has read it, it takes several times its size. */
export const isLarge = (msg: WaMessage): boolean => announcedBytes(msg) > LARGE_BYTES

export class FileTooLarge extends Error {
  constructor() {
    super('O arquivo recebido é grande demais')
  }
}

/** Fetches a message's file. One that is larger than it may be, or than its record says, is left where it lies. */
export async function download(msg: WaMessage, most = MOST_BYTES): Promise<Buffer> {
  const announced = announcedBytes(msg)
  if (announced > most) throw new FileTooLarge()
  const downloadMediaMessage = await getDownloadMediaMessage()
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of await downloadMediaMessage(msg, 'stream', {})) {
    size += chunk.length
    if (size > Math.max(announced, LARGE_BYTES)) throw new FileTooLarge()
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}
