import * as v from 'valibot'
import { IdMap } from './chat-map.ts'

// A chat is in one flow, outside the flows, or neither; the same at every account.

const chatFluxoMap = new IdMap<string>(Infinity)
const numbersOutsideFluxo = new IdMap<true>()
/** In milliseconds since 1970. */
const chatLastActivityMap = new IdMap<number>(Infinity)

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
  numbersOutsideFluxo.set(chatId, true)
  chatFluxoMap.delete(chatId)
  chatLastActivityMap.delete(chatId)
  console.log(`🔀 A conversa ${chatId} saiu do fluxo e fica fora dos fluxos`)
}

export const isNumberOutsideFluxo = (chatId: string): boolean => numbersOutsideFluxo.has(chatId)

export function updateChatActivity(chatId: string): void {
  if (chatId) chatLastActivityMap.set(chatId, Date.now())
}

/** Every chat that is in a flow, with the time of its last message there. */
export function* chatsInFlows(): Generator<{ chatId: string; flowId: string; lastActivity?: number }> {
  for (const [chatId, flowId] of chatFluxoMap) {
    yield { chatId, flowId, lastActivity: chatLastActivityMap.get(chatId) }
  }
}

/** What the process that follows has to know. */
export const flowMembership = v.object({
  /** The chats in flows, each with its flow's id. */
  inFlows: v.array(v.tuple([v.string(), v.string()])),
  outsideFlows: v.array(v.string()),
})
type FlowMembership = v.InferOutput<typeof flowMembership>

export const flowMembershipNow = (): FlowMembership => ({
  inFlows: [...chatFluxoMap],
  outsideFlows: [...numbersOutsideFluxo.keys()],
})

export function restoreFlowMembership({ inFlows, outsideFlows }: FlowMembership): void {
  for (const [chatId, flowId] of inFlows) setChatFluxo(chatId, flowId)
  for (const chatId of outsideFlows) addNumberOutsideFluxo(chatId)
}
