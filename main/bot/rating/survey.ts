import { numberOf } from '../../../shared/phone-numbers.ts'
import { HOUR_MS } from '../../../shared/units.ts'
import { settings } from '../../state.ts'
import { ChatMap } from '../chat/index.ts'
import { dialogue } from '../dialogue/index.ts'
import { getTextFromMessage } from '../media/index.ts'
import type { Chat } from '../sending/index.ts'
import type { Turn } from '../turn.ts'
import { gradeIn, optionIn } from './number.ts'
import { registrarAvaliacao } from './ratings.ts'
import { ratingRequest, reasonsFor, reasonsQuestion, textsOf } from './texts.ts'
import { stopWatching } from './watches.ts'

/** `until` is when nobody expects the answer any more, in milliseconds since 1970; `asked` is the question. */
type Survey = { until: number; asked?: string } & (
  | { etapa: 'aguardando_nota' }
  | { etapa: 'aguardando_motivo'; nota: number }
)

const PATIENCE_MS = { aguardando_nota: 24 * HOUR_MS, aguardando_motivo: HOUR_MS }

const estadosAvaliacao = new ChatMap<Survey>()

/** Asks for a grade, then for its reason. Whatever is no answer goes on to the assistant, and the survey waits. */
const survey = dialogue<Survey>({
  chats: estadosAvaliacao,
  steps: {
    async aguardando_nota(turn) {
      const { instanceId, chatId, msg } = turn
      const nota = gradeIn(getTextFromMessage(msg) ?? '')
      if (!nota) return undefined
      stopWatching(turn)
      console.log(`⭐ Nota recebida: ${nota} estrelas de ${chatId}`)
      const options = reasonsFor(nota, settings.get(instanceId)!)
      const until = Date.now() + PATIENCE_MS.aguardando_motivo
      const next: Survey = { etapa: 'aguardando_motivo', nota, until }
      const outcome = { next, says: reasonsQuestion(options, textsOf(instanceId)) }
      if (!asksSomething(turn)) return outcome
      turn.lastly = () => survey.begins(turn, outcome)
      return undefined
    },

    async aguardando_motivo(turn, { nota }) {
      const { instanceId, chatId, msg, typedText } = turn
      if (!getTextFromMessage(msg) || asksSomething(turn)) return undefined
      stopWatching(turn)
      const instance = settings.get(instanceId)!
      const motivo = optionIn(typedText, reasonsFor(nota, instance)) ?? typedText
      console.log(`📝 Motivo recebido: ${motivo} de ${chatId}`)
      registrarAvaliacao(instanceId, { numero: numberOf(chatId), nota, motivo })
      return { next: 'end', says: instance.ANALYTICS_MENSAGEM_AGRADECIMENTO || textsOf(instanceId).thanks }
    },
  },
  afterFailure: progress => ({ next: progress }),
  isOptional: true,
  evenIfTakenOver: true,
})

/** Whether one of the customer's messages is a question: he wants an answer, not only thanks. */
const asksSomething = ({ typedText }: Turn): boolean => /\?\s*$/m.test(typedText)

/** Closes the conversation and asks for a rating. Nobody is in a survey whose question has not reached him. */
export async function askForRating(to: Chat): Promise<void> {
  console.log(`🔚 Encerrando atendimento para ${to.chatId}`)
  try {
    const says = ratingRequest(settings.get(to.instanceId)!, textsOf(to.instanceId))
    await survey.begins(to, {
      next: { etapa: 'aguardando_nota', until: Date.now() + PATIENCE_MS.aguardando_nota },
      says,
    })
    console.log(`📊 Mensagem de avaliação enviada para ${to.chatId}`)
  } catch (error) {
    estadosAvaliacao.delete(to)
    throw error
  }
}
