import * as v from 'valibot'
import { addNumberOutsideFluxo, chatsInFlows, chatsOutsideFlows, setChatFluxo } from './flow-membership.ts'

/** Which chats flows answer. */
export const standing = v.object({
  /** The chats in flows, each with its flow's id. */
  inFlows: v.array(v.tuple([v.string(), v.string()])),
  outsideFlows: v.array(v.string()),
})
type Standing = v.InferOutput<typeof standing>

/** How it stands now, for the process that follows. */
export const standingNow = (): Standing => ({
  inFlows: [...chatsInFlows()].map(({ chatId, flowId }) => [chatId, flowId]),
  outsideFlows: chatsOutsideFlows(),
})

export function goOnWith({ inFlows, outsideFlows }: Standing): void {
  for (const [chatId, flowId] of inFlows) setChatFluxo(chatId, flowId)
  for (const chatId of outsideFlows) addNumberOutsideFluxo(chatId)
}
