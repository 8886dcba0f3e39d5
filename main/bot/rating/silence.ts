import { blockedBy } from '../../../shared/phone-numbers.ts'
import type { InstanceSettings, NumericValue } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import { type ChatAddress, ChatMap, isOurTurn, processingStates, questionAt, silentSince } from '../chat/index.ts'
import type { Chat } from '../sending/index.ts'
import { reasonToIgnore } from '../util/index.ts'
import { askForRating } from './survey.ts'
import { textsOf } from './texts.ts'

/** The owner's own times come before these. */
const MINUTES_TO_WARNING = 10
const MINUTES_TO_END = 20

/** The latest watch of each chat. A watch that no longer stands here ends when it next looks. */
const watches = new ChatMap<object>()

export function stopWatching(chat: ChatAddress): void {
  if (!watches.take(chat)) return
  console.log(`⏹️ Monitoramento de inatividade cancelado para ${chat.chatId}`)
}

/** Warns a silent customer, then closes the conversation and asks for a rating. Each turn begins the watch anew. */
export async function watchSilence(to: Chat, account: InstanceSettings): Promise<void> {
  const watch = {}
  watches.set(to, watch)
  const isWatched = () => watches.get(to) === watch && isToBeAsked(to)

  const { ANALYTICS_TEMPO_INATIVIDADE_AVISO, ANALYTICS_TEMPO_INATIVIDADE } = account
  const untilWarning = minutesIn(ANALYTICS_TEMPO_INATIVIDADE_AVISO, ANALYTICS_TEMPO_INATIVIDADE, MINUTES_TO_WARNING)
  console.log(`⏱️ Monitoramento iniciado para ${to.chatId}:\n   - Aviso em: ${untilWarning} minutos`)
  if (!(await speaksInSilence(to, untilWarning, isWatched, warn))) return

  const untilEnd = minutesIn(account.ANALYTICS_TEMPO_INATIVIDADE_ENCERRAMENTO, MINUTES_TO_END)
  console.log(`   - Encerramento em: ${untilEnd} minutos (após aviso)`)
  if (await speaksInSilence(to, untilEnd, isWatched, askForRating)) watches.delete(to)
}

/** Whether the survey is on, and the customer neither left out by the owner's lists nor opted out. */
function isToBeAsked({ instanceId, chatId }: ChatAddress): boolean {
  const { ANALYTICS_HABILITADO, BLACKLIST_DISPARO_INTELIGENTE } = settings.get(instanceId)!
  const isOut = reasonToIgnore(instanceId, chatId) || blockedBy(BLACKLIST_DISPARO_INTELIGENTE)(chatId)
  return ANALYTICS_HABILITADO && !isOut
}

/**
 * Speaks once nobody has written for so long. A dialogue that waits for the customer holds it up. Where that ends
 * without a word, or he waits for the shop, it lapses, and his next turn begins a new watch.
 */
async function speaksInSilence(
  to: Chat,
  minutes: number,
  isWatched: () => boolean,
  speak: (to: Chat) => Promise<boolean>,
): Promise<boolean> {
  const since = now()
  while (isWatched()) {
    const left = Math.max(since, silentSince(to)) + minutes * MINUTE_MS - now()
    const question = questionAt(to)
    if (left > 0) await delay(left)
    else if (isOurTurn(to) && !processingStates.has(to)) return false
    else if (question) {
      await delay(MINUTE_MS)
      if (!questionAt(to) && silentSince(to) < question.askedAt) return false
    } else if (await speak(to)) return true
    else await delay(MINUTE_MS)
  }
  return false
}

/** The first field that is filled in. A text that begins with no number means at once. */
const minutesIn = (...typed: NumericValue[]): number =>
  Number.parseInt(String(typed.find(value => value !== '')), 10) || 0

async function warn(to: Chat): Promise<boolean> {
  console.log(`⚠️ Enviando aviso de inatividade para ${to.chatId}`)
  const text = settings.get(to.instanceId)!.ANALYTICS_MENSAGEM_INATIVIDADE || textsOf(to.instanceId).warning
  return to.say(text, { evenIfTakenOver: true, unasked: `aviso ${now()}` })
}
