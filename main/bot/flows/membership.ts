import { now } from '../../clock.ts'

// A chat is in one flow, outside the flows, or neither; the same at every account.

const chatFluxoMap = new Map<string, string>()
const numbersOutsideFluxo = new Set<string>()
/** In milliseconds since 1970. */
const chatLastActivityMap = new Map<string, number>()

export function setChatFluxo(chatId: string, flowId: string): void {
  if (!chatId || !flowId) return
  chatFluxoMap.set(chatId, flowId)
  numbersOutsideFluxo.delete(chatId)
  updateChatActivity(chatId)
  console.log(`🔀 A conversa ${chatId} entrou no fluxo ${flowId}`)
}

export const getChatFluxo = (chatId: string): string | null => chatFluxoMap.get(chatId) ?? null

export function removeChatFluxo(chatId: string): void {
  if (!chatId) return
  chatFluxoMap.delete(chatId)
  chatLastActivityMap.delete(chatId)
  console.log(`🔀 A conversa ${chatId} saiu de todos os fluxos`)
}

export function addNumberOutsideFluxo(chatId: string): void {
  if (!chatId) return
  numbersOutsideFluxo.add(chatId)
  chatFluxoMap.delete(chatId)
  chatLastActivityMap.delete(chatId)
  console.log(`🔀 A conversa ${chatId} saiu do fluxo e fica fora dos fluxos`)
}

export const isNumberOutsideFluxo = (chatId: string): boolean => numbersOutsideFluxo.has(chatId)

export function updateChatActivity(chatId: string): void {
  if (chatId) chatLastActivityMap.set(chatId, now())
}

/** Every chat that is in a flow, with the time of its last message there. */
export function* chatsInFlows(): Generator<{ chatId: string; flowId: string; lastActivity?: number }> {
  for (const [chatId, flowId] of chatFluxoMap) {
    yield { chatId, flowId, lastActivity: chatLastActivityMap.get(chatId) }
  }
}
