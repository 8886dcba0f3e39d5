import type { InstanceSettings } from '../../../shared/settings.ts'
import type { latestWords } from '../chat/index.ts'
import { byLanguage } from '../util/index.ts'

/** What a customer reads whose message nobody could decrypt. */
export const requestToSendAgain = byLanguage({
  pt: 'Sua última mensagem chegou ilegível para mim. Você pode enviá-la de novo, por favor?',
  en: 'I could not read your last message. Could you send it again, please?',
  es: 'No pude leer tu último mensaje. ¿Puedes enviarlo de nuevo, por favor?',
})

/** Stands for the answer to what a customer writes to a person of the shop, until that person answers. */
export const leftToPerson = '[Quem atende o cliente agora é uma pessoa da loja]'

/** Stands before what a customer has made of a message after it was answered. */
export const corrected = '[O cliente corrigiu uma mensagem, que agora diz]'
export const unanswered = '[Ainda sem resposta]'

/** What the staff reads who know already what he had written before. */
export const correctionForStaff = byLanguage({
  pt: 'Um cliente corrigiu o que tinha escrito. Vale a última mensagem:',
  en: 'A customer has corrected what they had written. The latest message counts:',
  es: 'Un cliente corrigió lo que había escrito. Vale el último mensaje:',
})

/** The model can take nobody off a list, and is asked to. */
const wayOut = ({ OPT_OUT_FOLLOWUP, PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP: word }: InstanceSettings): string =>
  OPT_OUT_FOLLOWUP === 'habilitada' && word.trim()
    ? ` Quem não quer mais ofertas da loja escreve "${word.trim()}": só isso as encerra.`
    : ''

/** Stands before what the shop has written to the customer without the model. */
export const shopWrote = (settings: InstanceSettings): string =>
  `[Outras mensagens da loja para o cliente.${wayOut(settings)}]`

/** Reminds a model of a conversation that it has forgotten. */
export const asExchange = (words: ReturnType<typeof latestWords>, settings: InstanceSettings) => ({
  said: [
    `[A conversa com o cliente até aqui.${wayOut(settings)}]`,
    ...words.map(({ by, words }) => `${by === 'customer' ? 'Cliente' : 'Você'}: ${words}`),
  ].join('\n'),
  answer: 'Certo, continuo daqui.',
})
