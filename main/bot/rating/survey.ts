import { numberOf } from '../../../shared/phone-numbers.ts'
import { settings } from '../../state.ts'
import { ResumableMap } from '../chat/index.ts'
import { dialogue } from '../dialogue/index.ts'
import type { Chat } from '../sending/index.ts'
import type { Turn } from '../turn.ts'
import { isOnlyThanks } from '../words/index.ts'
import { gradeIn, mayCount, optionIn } from './number.ts'
import { addReason, registrarAvaliacao } from './ratings.ts'
import { ratingRequest, reasonsFor, reasonsQuestion, textsOf } from './texts.ts'
import { stopWatching } from './watches.ts'

type Survey =
  | { etapa: 'aguardando_nota' }
  /** A rating without an id is not kept yet. */
  | { etapa: 'aguardando_motivo'; rating: { nota: number; id?: string } }

const estadosAvaliacao = new ResumableMap<Survey>('avaliacao')

/** Asks for a grade, then for its reason. Whatever else the customer wants is heard by the other stages. */
const survey = dialogue<Survey>({
  chats: estadosAvaliacao,
  steps: {
    async aguardando_nota(turn) {
      const { instanceId, chatId, typedText } = turn
      const grade = gradeIn(typedText)
      if (!grade) return undefined
      const { nota, remark } = grade
      stopWatching(turn)
      console.log(`⭐ Nota recebida: ${nota} estrelas de ${chatId}`)
      // "2 pizzas de calabresa" is an order, as the next step finds: it gets the rest.
      const rating =
        remark && mayCount(typedText) ? { nota } : registrarAvaliacao(instanceId, { numero: numberOf(chatId), nota })
      const says = reasonsQuestion(reasonsFor(nota, turn.settings), textsOf(instanceId))
      return { next: { etapa: 'aguardando_motivo', rating }, says, rest: remark }
    },

    aguardando_motivo: {
      expects: {
        tells: 'o motivo da nota, se ele só fala do atendimento e não pede, pergunta nem avisa mais nada',
        plain: (words, { rating }, turn) =>
          chosenReason(turn, rating.nota) ?? (isOnlyThanks(words) ? words : undefined),
        or: {
          AMBOS:
            'ele fala do atendimento e também quer outra coisa, ou conta um problema que a loja ainda tem de resolver',
        },
      },
      async takes({ is }, turn, { rating: { id, nota } }) {
        const { instanceId, chatId, typedText, settings } = turn
        const numero = numberOf(chatId)
        const isReason = (is === 'value' || is === 'other') && !isOnlyThanks(typedText)
        const motivo = isReason ? (chosenReason(turn, nota) ?? typedText) : undefined
        if (motivo) console.log(`📝 Motivo recebido: ${motivo} de ${chatId}`)
        if (!id) registrarAvaliacao(instanceId, { numero, nota, motivo })
        else if (motivo) addReason(instanceId, { id, numero }, motivo)
        // Nobody agrees to a question for a reason: "quero dois" is meant for the shop.
        if (is === 'other' || is === 'yes') {
          estadosAvaliacao.delete(turn)
          return undefined
        }
        stopWatching(turn)
        return { next: 'end', says: settings.ANALYTICS_MENSAGEM_AGRADECIMENTO || textsOf(instanceId).thanks }
      },
    },
  },
  afterFailure: progress => ({ next: progress }),
  isOptional: true,
  evenIfTakenOver: true,
  isAside: true,
})

const chosenReason = ({ typedText, settings }: Turn, nota: number): string | undefined =>
  optionIn(typedText, reasonsFor(nota, settings))

/** Takes the grade that the customer was asked for last. */
export const grade = survey.answers

/** Closes the conversation and asks for a rating. */
export async function askForRating(to: Chat): Promise<void> {
  console.log(`🔚 Encerrando atendimento para ${to.chatId}`)
  const says = ratingRequest(settings.get(to.instanceId)!, textsOf(to.instanceId))
  await survey.begins(to, { next: { etapa: 'aguardando_nota' }, says })
  console.log(`📊 Mensagem de avaliação enviada para ${to.chatId}`)
}
