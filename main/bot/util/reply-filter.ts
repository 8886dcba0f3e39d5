import type { WaMessage } from '../../../shared/whatsapp.ts'
import { isPrivateMessage, isStatusBroadcast } from '../../whatsapp/client/index.ts'

/** The first field of a message's content; context information comes before the text or file that it belongs to. */
const answeredTypes = new Set([
  'conversation',
  'extendedTextMessage',
  'messageContextInfo',
  'locationMessage',
  'liveLocationMessage',
  'imageMessage',
  'audioMessage',
  'videoMessage',
  'documentMessage',
])

/** Whether the assistant answers a message at all: a customer's own, of a kind that it understands, and only once. */
export function shouldReplyToMessage(
  message: WaMessage,
  messageType: string | undefined,
  messagesIdsAlreadyAnswered: Map<string, Set<string>>,
  chatId: string | undefined,
): boolean {
  const { id, fromMe, isViewOnce } = message.key
  const facts = { mensagem: id, messageType, fromMe, chatId }
  if (id && chatId && messagesIdsAlreadyAnswered.get(chatId)?.has(id)) {
    debug(facts)
    console.log('mensagem já respondida!', message.key)
    return false
  }
  const tests = {
    'de outra pessoa': !fromMe,
    'fora do status': !isStatusBroadcast(message),
    'em conversa privada': isPrivateMessage(message),
    'de tipo conhecido': answeredTypes.has(messageType ?? '') || isViewOnce === true,
  }
  const shouldReply = Object.values(tests).every(Boolean)
  debug({ ...facts, ...tests, resultado: shouldReply })
  return shouldReply
}

/** For the terminal only: the owner's log would consist of little else. All in one, since each call costs a write. */
function debug(facts: Record<string, unknown>): void {
  console.debug(
    Object.entries(facts)
      .map(([name, value]) => `DEBUG shouldReply: ${name}: ${value}`)
      .join('\n'),
  )
}
