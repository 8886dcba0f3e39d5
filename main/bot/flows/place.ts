import type { FlowRecord } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import {
  asksSomething,
  type ChatAddress,
  getChatFluxo,
  inOneLine,
  isAsked,
  isNumberOutsideFluxo,
  lastRead,
} from '../chat/index.ts'
import { quotedIn } from '../media/index.ts'
import type { Turn } from '../turn.ts'

export function flowOf(chatId: string, flows: FlowRecord[]): FlowRecord | undefined {
  const flowId = getChatFluxo(chatId)
  return flows.find(({ id }) => id === flowId)
}

/** The flow whose system answers a chat in the assistant's place. */
export function flowInCharge({ instanceId, chatId }: ChatAddress): FlowRecord | undefined {
  const { FLUXO_ATIVO, FLUXOS = [] } = settings.get(instanceId)!
  const flow = FLUXO_ATIVO === true ? flowOf(chatId, FLUXOS) : undefined
  // A flow that only listens may have taken in chats before it was made so.
  return flow?.apenasWebhookSaida === true ? undefined : flow
}

const FLOW = 'fluxo'

/** Who gets the answer to what a flow's system has written: the system, where it asks a customer of its own. */
export const askerBehind = (chat: ChatAddress, words: string): string | undefined =>
  flowInCharge(chat) && asksSomething(words) ? FLOW : undefined

/**
 * What a customer answers, which he quotes or had read last from the shop: "sim" means something only together with that. To
 * what the system behind his flow has asked, it means nothing here.
 */
export function wordsBefore(turn: Turn): string {
  if (flowInCharge(turn) && isAsked(turn, FLOW)) return ''
  const quoted = turn.heard.map(({ msg }) => quotedIn(msg)).findLast(Boolean)
  if (quoted) return inOneLine(quoted)
  // An apology since then is nothing that he answers.
  const { readBefore } = turn.heard.find(({ readBefore }) => readBefore !== undefined) ?? {}
  return readBefore ?? lastRead(turn)
}

/** Whether a flow of any account has the chat. One that its owner has deleted holds nobody. */
export const isInFlow = (chatId: string): boolean =>
  [...settings.keys()].some(instanceId => flowInCharge({ instanceId, chatId }) !== undefined)

/** Where a chat is, for the log. */
export function placeOf(chatId: string, flows: FlowRecord[]): string {
  const flow = flowOf(chatId, flows)
  if (flow) return `no fluxo "${flow.nome}"`
  const flowId = getChatFluxo(chatId)
  if (flowId) return `no fluxo ${flowId}, que não existe mais`
  return isNumberOutsideFluxo(chatId) ? 'fora dos fluxos' : 'em nenhum fluxo'
}
