import type { FlowRecord } from '../../../shared/settings.ts'
import { getChatFluxo, isNumberOutsideFluxo } from '../chat/index.ts'

export function flowOf(chatId: string, flows: FlowRecord[]): FlowRecord | undefined {
  const flowId = getChatFluxo(chatId)
  return flows.find(({ id }) => id === flowId)
}

/** Where a chat is, for the log. */
export function placeOf(chatId: string, flows: FlowRecord[]): string {
  const flow = flowOf(chatId, flows)
  if (flow) return `no fluxo "${flow.nome}"`
  const flowId = getChatFluxo(chatId)
  if (flowId) return `no fluxo ${flowId}, que não existe mais`
  return isNumberOutsideFluxo(chatId) ? 'fora dos fluxos' : 'em nenhum fluxo'
}
