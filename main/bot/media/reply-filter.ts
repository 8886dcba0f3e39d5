import type { WaMessage } from '../../../shared/whatsapp.ts'
import { isPrivateMessage, isStatusBroadcast } from '../../whatsapp/client/index.ts'
import { partOf } from './content.ts'

/** The assistant answers these; stickers, contacts, polls and the like stay unread on the owner's phone. */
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

/** Whether the assistant answers messages of this kind. */
export const isAnswerable = (msg: WaMessage): boolean => supported.some(kind => partOf(msg, kind))

/** Whether the assistant answers this message. */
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
