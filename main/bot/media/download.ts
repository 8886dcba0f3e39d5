import type { WaMessage } from '../../../shared/whatsapp.ts'
import { getDownloadMediaMessage } from '../../whatsapp/client/index.ts'
import { partOf } from './content.ts'

const files = ['audioMessage', 'imageMessage', 'videoMessage', 'documentMessage'] as const

const MOST_BYTES = 100 * 2 ** 20

export class FileTooLarge extends Error {
  constructor() {
    super('O arquivo recebido é grande demais')
  }
}

/** Fetches a message's file. What is larger than it may be, by its record or in truth, is left where it lies. */
export async function download(msg: WaMessage, most = MOST_BYTES): Promise<Buffer> {
  const announced = files.map(file => Number(partOf(msg, file)?.fileLength ?? 0))
  if (Math.max(...announced) > most) throw new FileTooLarge()
  const downloadMediaMessage = await getDownloadMediaMessage()
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of await downloadMediaMessage(msg, 'stream', {})) {
    size += chunk.length
    if (size > most) throw new FileTooLarge()
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}
