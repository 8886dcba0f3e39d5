import type { AnyMessageContent } from 'baileys'
import { chatIdOf, normalizePhoneNumber } from '../../../shared/phone-numbers.ts'
import { accountsOf } from '../numbers/index.ts'
import { chat, type Manner } from '../sending/index.ts'
import type { Attachment } from './attachment.ts'
import { mediaTypeOf } from './media-type.ts'

export interface Order extends Manner {
  instanceId: string
  chatId: string
}

/** False where a person has taken the chat over. */
export const sendText = ({ instanceId, chatId, ...manner }: Order, text: string): Promise<boolean> =>
  chat(instanceId, chatId).say(text, manner)

/** The same with a file. */
export const sendMedia = (
  { instanceId, chatId, ...manner }: Order,
  file: Attachment,
  caption: string,
): Promise<boolean> => chat(instanceId, chatId).send(contentOf(file, caption), manner)

function contentOf({ bytes, mimetypeHint }: Attachment, caption: string): AnyMessageContent {
  const { mimetype, type, ext } = mediaTypeOf(bytes, mimetypeHint)
  console.log(`📦 Um arquivo de ${bytes.length} bytes vai como ${mimetype} (${type}, .${ext})`)
  if (type === 'image') return { image: bytes, caption }
  if (type === 'video') return { video: bytes, caption }
  return { document: bytes, mimetype, fileName: `arquivo_${Date.now()}.${ext}`, caption }
}

/** The chat with a number; nothing where it has no account. Those that are asked about next can be looked up with it. */
export async function findAccount(
  instanceId: string,
  number: string,
  together: string[] = [number],
): Promise<string | undefined> {
  const accounts = await accountsOf(instanceId, together)
  const wanted = normalizePhoneNumber(number)
  const account = accounts.find(account => normalizePhoneNumber(account) === wanted)
  return account && chatIdOf(account)
}
