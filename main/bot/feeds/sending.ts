import type { AnyMessageContent } from 'baileys'
import type { ChatAddress } from '../chat/index.ts'
import { chat, type Manner } from '../sending/index.ts'
import type { Attachment } from './attachment.ts'
import { mediaTypeOf } from './media-type.ts'

/** Sends a file with its text. False where it is held back. */
export function sendMedia(
  { instanceId, chatId }: ChatAddress,
  { bytes, mimetypeHint }: Attachment,
  caption: string,
  manner?: Manner,
): Promise<boolean> {
  const { mimetype, type, ext } = mediaTypeOf(bytes, mimetypeHint)
  console.log(`📦 Um arquivo de ${bytes.length} bytes vai como ${mimetype} (${type}, .${ext})`)
  const fileName = `arquivo_${Date.now()}.${ext}`
  const contents: Record<typeof type, AnyMessageContent> = {
    image: { image: bytes, caption },
    video: { video: bytes, caption },
    document: { document: bytes, mimetype, fileName, caption },
  }
  return chat(instanceId, chatId).send(contents[type], `${fileName} ${caption}`, manner)
}
