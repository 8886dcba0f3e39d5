import type { NumericValue } from '../../../shared/settings.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import { hasMessages, isOurTurn, silence } from '../chat/index.ts'
import { awaited } from '../dialogue/index.ts'
import type { Chat } from '../sending/index.ts'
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
  // Who has just written is answered first, and that turn begins the wait anew.
  const isOver = () => !isWatched() || hasMessages(to) || isOurTurn(to)

  const { ANALYTICS_TEMPO_INATIVIDADE_AVISO, ANALYTICS_TEMPO_INATIVIDADE } = settings.get(instanceId)!
  const untilWarning = minutes(ANALYTICS_TEMPO_INATIVIDADE_AVISO, ANALYTICS_TEMPO_INATIVIDADE, USUAL_MINUTES_TO_WARNING)
  console.log(`⏱️ Monitoramento iniciado para ${chatId}:\n   - Aviso em: ${untilWarning} minutos`)
  await silence(to, untilWarning * MINUTE_MS, isWatched)
  if (isOver()) return
  if (isSurveyOn(instanceId)) await warn(to)
  if (isOver()) return

  const untilEnd = minutes(settings.get(instanceId)!.ANALYTICS_TEMPO_INATIVIDADE_ENCERRAMENTO, USUAL_MINUTES_TO_END)
  console.log(`   - Encerramento em: ${untilEnd} minutos (após aviso)`)
  await silence(to, untilEnd * MINUTE_MS, isWatched)
  // A customer in the middle of something would take the request for a part of that.
  while (awaited(to)) await delay(MINUTE_MS)
  if (isOver()) return
  watches.delete(to)
  if (isSurveyOn(instanceId)) await askForRating(to)
}

export const isSurveyOn = (instanceId: string): boolean => Boolean(settings.get(instanceId)?.ANALYTICS_HABILITADO)

/** The first that somebody has filled in. What begins with no number means at once. */
const minutes = (...typed: NumericValue[]): number =>
  Number.parseInt(String(typed.find(value => value !== '')), 10) || 0

async function warn(to: Chat): Promise<void> {
  console.log(`⚠️ Enviando aviso de inatividade para ${to.chatId}`)
  const text = settings.get(to.instanceId)!.ANALYTICS_MENSAGEM_INATIVIDADE || textsOf(to.instanceId).warning
  await to.say(text, { evenIfTakenOver: true, isNotice: true })
  console.log(`📤 Aviso de inatividade enviado para ${to.chatId}`)
}
