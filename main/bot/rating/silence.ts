import type { NumericValue } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import {
  type ChatAddress,
  isAskedByPerson,
  isComing,
  isInTheMiddle,
  isLeftAlone,
  isOurTurn,
  isWithPerson,
  silence,
  silentSince,
  waitsUntil,
} from '../chat/index.ts'
import { hasToAnswer } from '../dialogue/index.ts'
import { decisionOn } from '../llm/index.ts'
import type { Chat } from '../sending/index.ts'
import { hasOptedOut } from '../util/index.ts'
import { askForRating } from './survey.ts'
import { textsOf } from './texts.ts'
import { stopWatching, watches } from './watches.ts'

const USUAL_MINUTES_TO_WARNING = '10'
const USUAL_MINUTES_TO_END = '20'

/** Warns a silent customer, then closes the conversation and asks for a rating. Each turn begins the wait anew. */
export async function watchSilence(to: Chat): Promise<void> {
  const { instanceId, chatId } = to
  const watch = {}
  stopWatching(to)
  watches.set(to, watch)
  const isWatched = () => watches.get(to) === watch

  const { ANALYTICS_TEMPO_INATIVIDADE_AVISO, ANALYTICS_TEMPO_INATIVIDADE } = settings.get(instanceId)!
  const untilWarning = minutes(ANALYTICS_TEMPO_INATIVIDADE_AVISO, ANALYTICS_TEMPO_INATIVIDADE, USUAL_MINUTES_TO_WARNING)
  console.log(`⏱️ Monitoramento iniciado para ${chatId}:\n   - Aviso em: ${untilWarning} minutos`)
  if (!(await fallsSilent(to, untilWarning, isWatched)) || (await isInNeed(to))) return
  if (isSurveyed(to) && !isAskedByPerson(to)) await warn(to)

  const untilEnd = minutes(settings.get(instanceId)!.ANALYTICS_TEMPO_INATIVIDADE_ENCERRAMENTO, USUAL_MINUTES_TO_END)
  console.log(`   - Encerramento em: ${untilEnd} minutos (após aviso)`)
  if (!(await isOver(to, untilEnd, isWatched))) return
  watches.delete(to)
  if (isSurveyed(to)) await askForRating(to)
}

/** "Meus sentimentos" or "Vá ao hospital agora" is a person's last word, and no stars come behind it. */
const isInNeed = async (to: Chat): Promise<boolean> =>
  isWithPerson(to) &&
  (await decisionOn(
    to,
    'Ele ou alguém próximo passa mal, corre perigo ou está de luto? Responda apenas SIM ou NÃO.',
  )) === 'yes'

/**
 * Waits for the end of a conversation; false where there is none. Who has left the question of a dialogue or a person open may
 * answer it hours later, and is asked for no grade until then: the "1" with which he chooses from a menu would be one.
 */
async function isOver(to: Chat, minutes: number, isWatched: () => boolean): Promise<boolean> {
  if (!(await fallsSilent(to, minutes, isWatched))) return false
  const isAsked = () => hasToAnswer(to) || isAskedByPerson(to)
  if (!isAsked()) return true
  const since = now()
  while (isWatched() && isAsked() && silentSince(to) < since) await delay(MINUTE_MS)
  return silentSince(to) >= since && isOver(to, minutes, isWatched)
}

/**
 * Waits until the customer has been silent for so long, and the shop may say so: to who is on his way, "o atendimento será
 * encerrado" would sound as if nobody expected him. False where that is not to be: something new has begun, or he has waited
 * for the shop in vain.
 */
async function fallsSilent(to: Chat, minutes: number, isWatched: () => boolean): Promise<boolean> {
  await silence(to, minutes * MINUTE_MS, isWatched)
  const since = now()
  let waited = false
  while (isWatched() && (isOurTurn(to) || isInTheMiddle(to) || isComing(to.chatId))) {
    waited ||= isOurTurn(to)
    await delay(MINUTE_MS)
  }
  if (!isWatched() || waitsUntil(to) > since) return false
  // Who has booked meanwhile is as silent as anybody who has just begun to be.
  return (!waited && silentSince(to) <= since) || fallsSilent(to, minutes, isWatched)
}

/** Who has opted out is left alone for good. */
export function isSurveyed(chat: ChatAddress): boolean {
  const { instanceId, chatId } = chat
  const isOn = Boolean(settings.get(instanceId)?.ANALYTICS_HABILITADO)
  return isOn && !isLeftAlone(chat) && !hasOptedOut(instanceId, chatId)
}

/** The first that somebody has filled in. What begins with no number means at once. */
const minutes = (...typed: NumericValue[]): number =>
  Number.parseInt(String(typed.find(value => value !== '')), 10) || 0

async function warn(to: Chat): Promise<void> {
  console.log(`⚠️ Enviando aviso de inatividade para ${to.chatId}`)
  const text = settings.get(to.instanceId)!.ANALYTICS_MENSAGEM_INATIVIDADE || textsOf(to.instanceId).warning
  await to.say(text, { evenIfTakenOver: true, inPassing: true, isAside: true })
  console.log(`📤 Aviso de inatividade enviado para ${to.chatId}`)
}
