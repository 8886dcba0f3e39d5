import { createDecipheriv } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { PassThrough } from 'node:stream'
import { Boom } from '@hapi/boom'
import {
  extractMessageContent,
  getContentType,
  getMediaKeys,
  type MediaType,
  type WAMediaUploadFunction,
  type WAMessage,
  type WAMessageContent,
} from 'baileys'

const HOST = 'https://mmg.whatsapp.net'
const SIGNATURE_LENGTH = 10

interface MediaRecord {
  directPath?: string | null
  mediaKey?: Uint8Array | null
}

export type MediaServer = ReturnType<typeof createMediaServer>

/** Keeps the files of messages, encrypted: it takes the message to read them. */
export function createMediaServer() {
  const files = new Map<string, Buffer>()

  const upload: WAMediaUploadFunction = async (path, { fileEncSha256B64, mediaType }) => {
    const directPath = `/o1/v/${mediaType}/${encodeURIComponent(fileEncSha256B64)}`
    files.set(directPath, await readFile(path))
    return { mediaUrl: HOST + directPath, directPath }
  }

  /** The file that belongs to a message's content; refuses in the words of the client's own download. */
  async function fileOf(content: WAMessageContent): Promise<Buffer> {
    const contentType = getContentType(content)
    const media = mediaIn(content)
    if (!media) throw new Boom(`"${contentType}" message is not a media message`)
    const file = files.get(media.directPath ?? '')
    const url = HOST + media.directPath
    if (!file) throw new Boom(`Failed to fetch stream from ${url}`, { statusCode: 410, data: { url } })
    const { cipherKey, iv } = await getMediaKeys(media.mediaKey, contentType!.replace('Message', '') as MediaType)
    const decipher = createDecipheriv('aes-256-cbc', cipherKey, iv)
    return Buffer.concat([decipher.update(file.subarray(0, -SIGNATURE_LENGTH)), decipher.final()])
  }

  async function download(message: WAMessage, type: 'buffer' | 'stream'): Promise<Buffer | PassThrough> {
    const content = extractMessageContent(message.message)
    if (!content) throw new Boom('No message present', { statusCode: 400, data: message })
    const file = await fileOf(content)
    return type === 'buffer' ? file : new PassThrough().end(file)
  }

  return { upload, download, fileOf, expire: () => files.clear() }
}

export function mediaIn(content: WAMessageContent): MediaRecord | undefined {
  const contentType = getContentType(content)
  const media = (contentType && content[contentType]) as MediaRecord | undefined
  // A location has an address as well, and a text may have a key.
  return media?.mediaKey && media.directPath ? media : undefined
}
