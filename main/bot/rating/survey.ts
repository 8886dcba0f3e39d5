import { settings } from '../../state.ts'
import { ChatMap } from '../chat/index.ts'
import { dialogue } from '../dialogue/index.ts'
import { getTextFromMessage } from '../media/index.ts'
import type { Chat } from '../sending/index.ts'
import { registrarAvaliacao } from './ratings.ts'
import { ratingRequest, reasonsFor, reasonsQuestion, texts } from './texts.ts'

type Survey = { etapa: 'aguardando_nota' } | { etapa: 'aguardando_motivo'; nota: number }

const estadosAvaliacao = new ChatMap<Survey>()

/** Asks for a grade, then for its reason. Whatever is no answer goes on to the assistant, and the survey waits. */
export const survey = dialogue<Survey>({
  chats: estadosAvaliacao,
  steps: {
    async aguardando_nota({ instanceId, chatId, msg }) {
      const nota = Number.parseInt(getTextFromMessage(msg) ?? '', 10)
      if (!(nota >= 1 && nota <= 5)) return undefined
      console.log(`⭐ Nota recebida: ${nota} estrelas de ${chatId}`)
      const options = reasonsFor(nota, settings.get(instanceId)!)
      return { next: { etapa: 'aguardando_motivo', nota }, says: reasonsQuestion(options) }
    },

    async aguardando_motivo({ instanceId, chatId, msg, typedText }, { nota }) {
      if (!getTextFromMessage(msg)) return undefined
      const instance = settings.get(instanceId)!
      const chosen = reasonsFor(nota, instance)[Number.parseInt(typedText, 10) - 1]
      const motivo = chosen ?? typedText
      console.log(`📝 Motivo recebido: ${motivo} de ${chatId}`)
      registrarAvaliacao(instanceId, { numero: chatId.replace('@s.whatsapp.net', ''), nota, motivo })
      return { next: 'end', says: instance.ANALYTICS_MENSAGEM_AGRADECIMENTO || texts.thanks }
    },
  },
  afterFailure: progress => ({ next: progress }),
  isOptional: true,
  evenIfTakenOver: true,
})

/** Closes the conversation and asks for a rating. Nobody is in a survey whose question has not reached him. */
export async function askForRating(to: Chat): Promise<void> {
  console.log(`🔚 Encerrando atendimento para ${to.chatId}`)
  try {
    const says = ratingRequest(settings.get(to.instanceId)!)
    await survey.begins(to, { next: { etapa: 'aguardando_nota' }, says })
    console.log(`📊 Mensagem de avaliação enviada para ${to.chatId}`)
  } catch (error) {
    estadosAvaliacao.delete(to.instanceId, to.chatId)
    throw error
  }
}
