import type { WaMessage } from '../../../shared/whatsapp.ts'
import { isPrivateMessage, isStatusBroadcast } from '../../whatsapp/client/index.ts'

/** Whether the assistant answers a message at all: a customer's own, with a content, and only once. Stickers say nothing. */
export function shouldReplyToMessage(
  message: WaMessage,
  messageType: string | undefined,
  messagesIdsAlreadyAnswered: Map<string, string[]>,
  chatId: string | undefined,
): boolean {
  const { id, fromMe, isViewOnce } = message.key
  const facts = { mensagem: id, messageType, fromMe, chatId }
  if (id && chatId && messagesIdsAlreadyAnswered.get(chatId)?.includes(id)) {
    debug(facts)
    console.log('mensagem já respondida!', message.key)
    return false
  }
  const tests = {
    'de outra pessoa': !fromMe,
    'fora do status': !isStatusBroadcast(message),
    'em conversa privada': isPrivateMessage(message),
    'com conteúdo': (messageType !== undefined && messageType !== 'stickerMessage') || isViewOnce === true,
  }
  const shouldReply = Object.values(tests).every(Boolean)
  debug({ ...facts, ...tests, resultado: shouldReply })
  return shouldReply
}

/** For the terminal only: the owner's log would consist of little else. */
function debug(facts: Record<string, unknown>): void {
  let lines = ''
  for (const name in facts) lines += `${lines && '\n'}DEBUG shouldReply: ${name}: ${facts[name]}`
  console.debug(lines)
}
