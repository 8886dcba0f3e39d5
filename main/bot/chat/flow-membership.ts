import * as v from 'valibot'
import { SECOND_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { keptFile } from '../../storage/index.ts'
import { after, inBackground } from '../../timing.ts'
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
  keep()
  console.log(`🔀 A conversa ${chatId} entrou no fluxo ${flowId}`)
}

export const getChatFluxo = (chatId: string): string | null => chatFluxoMap.get(chatId) ?? null

export function removeChatFluxo(chatId: string): void {
  if (!chatId) return
  chatFluxoMap.delete(chatId)
  chatLastActivityMap.delete(chatId)
  keep()
  console.log(`🔀 A conversa ${chatId} saiu de todos os fluxos`)
}

export function addNumberOutsideFluxo(chatId: string): void {
  if (!chatId) return
  numbersOutsideFluxo.set(chatId, true)
  chatFluxoMap.delete(chatId)
  chatLastActivityMap.delete(chatId)
  keep()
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

/** What a process that follows at once has to know. */
const file = keptFile(
  'flow-chats.json',
  v.object({
    /** The chats in flows, each with its flow's id. */
    inFlows: v.array(v.tuple([v.string(), v.string()])),
    outsideFlows: v.array(v.string()),
  }),
)

let isWaiting = false

function keep(): void {
  if (isWaiting) return
  isWaiting = true
  after(SECOND_MS, () => {
    isWaiting = false
    const membership = { inFlows: [...chatFluxoMap], outsideFlows: [...numbersOutsideFluxo.keys()] }
    inBackground('Conversas em fluxos não gravadas', () => file.write(membership))
  })
}

/** Leaves the chats where the last process had them. */
export function restoreFlowMembership(): void {
  const { inFlows = [], outsideFlows = [] } = file.read() ?? {}
  for (const [chatId, flowId] of inFlows) setChatFluxo(chatId, flowId)
  for (const chatId of outsideFlows) addNumberOutsideFluxo(chatId)
}
