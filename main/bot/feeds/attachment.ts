export interface Attachment {
  bytes: Buffer
  /** Its type as the sender names it. */
  mimetypeHint?: string
}

/** The file of a message in any form in which the service hands it over; nothing where it cannot be read. */
export function attachmentOf(arquivo: unknown): Attachment | undefined {
  const attachment = typeof arquivo === 'string' ? fromText(arquivo) : { bytes: Buffer.from(bytesOf(arquivo)) }
  return attachment && attachment.bytes.length > 0 ? attachment : undefined
}

/** A list of bytes, or a buffer as JSON writes it. */
function bytesOf(arquivo: unknown): number[] {
  if (Array.isArray(arquivo)) return arquivo
  const { type, data } = Object(arquivo)
  return type === 'Buffer' && Array.isArray(data) ? data : []
}

const MARK = 'base64,'

function fromText(text: string): Attachment | undefined {
  const mark = text.indexOf(MARK)
  const content = mark < 0 ? text : text.slice(mark + MARK.length)
  // Node.js reads anything as Base64: the address of a file would arrive as a broken one.
  if (/[^\w+/=\s-]/.test(content)) return undefined
  const type = /^data:([^;]+);/.exec(text)?.[1]
  const mimetypeHint = type?.replace('@file/plain', 'text/plain').replace('@file/', 'application/')
  return { bytes: Buffer.from(content, 'base64'), mimetypeHint }
}
