import { SECOND_MS } from '../../../shared/units.ts'
import { LatestMap } from '../../latest-map.ts'
import { settings } from '../../state.ts'
import type { ChatAddress } from '../chat/index.ts'

/** When each chat's first message since the start may be answered; a chat that has written before is there as well. */
const chatMessageCounts = new LatestMap<string, number>()

/** How much longer a customer's first message waits, as the owner wants it. What follows it waits for the same moment. */
export function delayOfFirst({ instanceId, chatId }: ChatAddress, at: number): number {
  const { TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: wish } = settings.get(instanceId)!
  const seconds = Number.parseInt(String(wish), 10) || 0
  const opensAt = chatMessageCounts.get(chatId) ?? at + Math.max(seconds, 0) * SECOND_MS
  chatMessageCounts.set(chatId, opensAt)
  return Math.max(opensAt - at, 0)
}
