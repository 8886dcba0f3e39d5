import type { WaMessage } from '../../../shared/whatsapp.ts'
import { isPrivateMessage, isStatusBroadcast } from '../../whatsapp/client/index.ts'
import { partOf } from './content.ts'

/** What the assistant answers; stickers, contacts, polls and the like stay unread on the owner's phone. */
const supported = [
  'conversation',
  'extendedTextMessage',
  'locationMessage',
  'liveLocationMessage',
  'imageMessage',
  'audioMessage',
  'videoMessage',
  'documentMessage',
] as const

/** Whether a message is of a kind that waits for an answer. */
export const isAnswerable = (msg: WaMessage): boolean => supported.some(kind => partOf(msg, kind))

/** Whether the assistant answers a message at all. */
export function shouldReplyToMessage(msg: WaMessage): boolean {
  const tests = {
    'de outra pessoa': !msg.key.fromMe,
    'fora do status': !isStatusBroadcast(msg),
    'em conversa privada': isPrivateMessage(msg),
    'de um tipo que se responde': isAnswerable(msg),
  }
  const shouldReply = Object.values(tests).every(Boolean)
  const facts = Object.entries({ mensagem: msg.key.id, ...tests, resultado: shouldReply })
  console.debug(facts.map(([name, value]) => `DEBUG shouldReply: ${name}: ${value}`).join('\n'))
  return shouldReply
}
