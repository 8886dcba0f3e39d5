import * as v from 'valibot'
import { latestQuestions, stayActive } from './activity.ts'
import { addNumberOutsideFluxo, chatsInFlows, chatsOutsideFlows, setChatFluxo } from './flow-membership.ts'

/** Who answers which chats. The times are in milliseconds since 1970. */
export const standing = v.object({
  /** When the assistant was last asked in each chat of an account: a person may take those over. */
  asked: v.record(v.string(), v.array(v.tuple([v.string(), v.number()]))),
  /** The chats in flows, each with its flow's id. */
  inFlows: v.array(v.tuple([v.string(), v.string()])),
  outsideFlows: v.array(v.string()),
})
type Standing = v.InferOutput<typeof standing>

/** How it stands now, for the process that follows. */
export const standingOf = (instanceIds: string[]): Standing => ({
  asked: Object.fromEntries(instanceIds.map(instanceId => [instanceId, latestQuestions(instanceId)])),
  inFlows: [...chatsInFlows()].map(({ chatId, flowId }) => [chatId, flowId]),
  outsideFlows: chatsOutsideFlows(),
})

export function goOnWith({ asked, inFlows, outsideFlows }: Standing): void {
  for (const [instanceId, chats] of Object.entries(asked)) {
    for (const [chatId, askedAt] of chats) stayActive(instanceId, chatId, askedAt)
  }
  for (const [chatId, flowId] of inFlows) setChatFluxo(chatId, flowId)
  for (const chatId of outsideFlows) addNumberOutsideFluxo(chatId)
}
