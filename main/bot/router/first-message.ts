import { SECOND_MS } from '../../../shared/units.ts'
import { LatestMap } from '../../latest-map.ts'
import { settings } from '../../state.ts'
import type { ChatAddress } from '../chat/index.ts'

/** The time from which each chat that has written since the start may be answered. */
const chatMessageCounts = new LatestMap<string, number>()

/** The owner's delay for a chat's first message, as far as it is left. Later messages wait for the same moment. */
export function delayOfFirst({ instanceId, chatId }: ChatAddress, at: number): number {
  const { TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: wish } = settings.get(instanceId)!
  const seconds = Number.parseInt(String(wish), 10) || 0
  const opensAt = chatMessageCounts.get(chatId) ?? at + Math.max(seconds, 0) * SECOND_MS
  chatMessageCounts.set(chatId, opensAt)
  return Math.max(opensAt - at, 0)
}
