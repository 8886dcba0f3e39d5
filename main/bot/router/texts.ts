import { spokenLanguage } from '../llm/index.ts'

const portuguese = {
  switchedOff: 'O assistente foi desativado nesta conversa.',
  switchedOn: 'O assistente foi ativado nesta conversa.',
  sendAgain: 'Sua última mensagem chegou ilegível para mim. Você pode enviá-la de novo, por favor?',
}

type Texts = typeof portuguese

const english: Texts = {
  switchedOff: 'The assistant has been switched off in this conversation.',
  switchedOn: 'The assistant has been switched on in this conversation.',
  sendAgain: 'I could not read your last message. Could you send it again, please?',
}

const spanish: Texts = {
  switchedOff: 'El asistente se ha desactivado en esta conversación.',
  switchedOn: 'El asistente se ha activado en esta conversación.',
  sendAgain: 'No pude leer tu último mensaje. ¿Puedes enviarlo de nuevo, por favor?',
}

const texts = { pt: portuguese, en: english, es: spanish }

/** What a chat reads before any stage hears it, where the owner has written nothing himself. */
export const textsOf = (instanceId: string): Texts => texts[spokenLanguage(instanceId)]

// Stands before what the shop has written to the customer without the model.
export const shopWrote = '[Outras mensagens da loja para o cliente]'
