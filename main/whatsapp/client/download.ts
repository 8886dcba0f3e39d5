import { createDecipheriv } from 'node:crypto'
import { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import {
  DEFAULT_ORIGIN,
  extractMessageContent,
  getContentType,
  getMediaKeys,
  getUrlFromDirectPath,
  type MediaType,
  type downloadMediaMessage as original,
  type WAMessage,
} from 'baileys'

const SIGNATURE_LENGTH = 10

/**
 * Fetches and decrypts a message's file. The client's own function leaves a connection that breaks on the way to
 * nobody: Node.js would end the process.
 */
export const downloadMediaMessage = (async (message, type, { options } = {}) => {
  const file = Readable.from(decrypted(message, options))
  return type === 'stream' ? file : buffer(file)
}) as typeof original

async function* decrypted({ message }: WAMessage, options?: RequestInit): AsyncGenerator<Buffer> {
  const content = extractMessageContent(message) ?? {}
  const kind = getContentType(content)
  const { directPath, mediaKey } = (kind && (content[kind] as MediaRecord)) || {}
  if (!directPath) throw new Error(`Nenhum arquivo na mensagem (${kind})`)
  const { cipherKey, iv } = await getMediaKeys(mediaKey, kind!.replace('Message', '') as MediaType)
  const decipher = createDecipheriv('aes-256-cbc', cipherKey, iv)
  const response = await fetch(addressOf(directPath), {
    ...options,
    headers: { Origin: DEFAULT_ORIGIN },
    redirect: 'error',
  })
  if (!response.ok) throw new Error(`O WhatsApp não entregou o arquivo: ${response.status}`)
  let end = Buffer.alloc(0)
  for await (const chunk of response.body!) {
    const bytes = Buffer.concat([end, chunk])
    const length = Math.max(0, bytes.length - SIGNATURE_LENGTH)
    yield decipher.update(bytes.subarray(0, length))
    end = bytes.subarray(length)
  }
  yield decipher.final()
}

const HOST = new URL(getUrlFromDirectPath('/')).origin

/** The path comes from the customer, and ".example/x" would make it the name of another host. */
function addressOf(directPath: string): string {
  const address = getUrlFromDirectPath(directPath)
  if (URL.parse(address)?.origin !== HOST) throw new Error('O arquivo não está nos servidores do WhatsApp')
  return address
}

interface MediaRecord {
  directPath?: string | null
  mediaKey?: Uint8Array | null
}
