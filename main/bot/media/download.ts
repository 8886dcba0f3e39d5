import { addAbortSignal } from 'node:stream'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { after } from '../../timing.ts'
import { loadProtocolLibrary } from '../../whatsapp/client/index.ts'
import { FileTooLarge, roomFor } from '../util/index.ts'
import { partOf } from './content.ts'
import { isSheet } from './files.ts'

const files = ['audioMessage', 'imageMessage', 'videoMessage', 'documentMessage'] as const

const MB = 2 ** 20
const MOST_BYTES = 100 * MB
const LARGE_BYTES = 5 * MB
/** A file that does not say its size may be as large as this. */
const UNKNOWN_BYTES = 20 * MB
const LEAST_BYTES = MB / 4

/** The most that a message's file may take, by what its record says. */
export function bytesOf(msg: WaMessage): number {
  const sizes = files.flatMap(file => partOf(msg, file) ?? []).map(({ fileLength }) => Number(fileLength))
  return Math.max(LEAST_BYTES, ...sizes.map(size => size || UNKNOWN_BYTES))
}

/** Until a model has read a file, it takes ten times its size in memory. Slow files do not hold up the others. */
const rooms = { quick: roomFor(40 * MB), slow: roomFor(40 * MB) }

/** Has messages' files fetched and read as soon as there is memory for them. */
export function whenThereIsRoom<T>(msgs: WaMessage[], read: () => Promise<T>): Promise<T> {
  // Those that are too large are not fetched at all.
  const bytes = msgs.map(bytesOf).reduce((sum, bytes) => sum + (bytes > MOST_BYTES ? 0 : bytes), 0)
  if (bytes === 0) return read()
  return rooms[bytes > LARGE_BYTES || msgs.some(isSheet) ? 'slow' : 'quick'](bytes, read)
}

/** Fetches a message's file. One that is larger than it may be, or than its record says, is left where it lies. */
export async function download(msg: WaMessage, most = MOST_BYTES): Promise<Buffer> {
  const announced = bytesOf(msg)
  if (announced > most) throw new FileTooLarge()
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of arriving(msg)) {
    size += chunk.length
    if (size > announced) throw new FileTooLarge()
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

const LONGEST_SILENCE_MS = 20_000
const LONGEST_DOWNLOAD_MS = 5 * 60_000

/** A message's file, piece by piece. Others wait for its room: a host that falls silent or never ends is given up. */
async function* arriving(msg: WaMessage): AsyncGenerator<Buffer> {
  const patience = new AbortController()
  const { signal } = patience
  const giveUpAfter = (milliseconds: number) => after(milliseconds, () => patience.abort())
  const deadline = giveUpAfter(LONGEST_DOWNLOAD_MS)
  let silence = giveUpAfter(LONGEST_SILENCE_MS)
  try {
    const { downloadMediaMessage } = await loadProtocolLibrary()
    const file = await downloadMediaMessage(msg, 'stream', { options: { signal } })
    for await (const chunk of addAbortSignal(signal, file)) {
      silence.cancel()
      silence = giveUpAfter(LONGEST_SILENCE_MS)
      yield chunk
    }
  } finally {
    deadline.cancel()
    silence.cancel()
  }
}
