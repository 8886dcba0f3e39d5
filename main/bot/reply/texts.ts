import { REGISTRATION_WORD } from '../../../shared/campaigns.ts'
import { byLanguage } from '../util/index.ts'

/** What the staff reads of a customer, what he reads then, and what one of them reads who sends contacts. */
export const textsOf = byLanguage({
  pt: {
    unreadPdf: 'Um cliente enviou um PDF, que ninguém leu ainda.',
    promised: 'O assistente disse a um cliente que alguém da equipe cuida disto:',
    declined: 'O assistente não pode responder ao que um cliente escreveu. Ele espera por vocês.',
    unanswered: 'O assistente não está conseguindo responder a um cliente. Ele espera por vocês.',
    leftToStaff: 'Sobre isso é melhor falar com uma pessoa. Em breve alguém da nossa equipe fala com você.',
    found: '✅ Arquivo processado com sucesso! Contatos encontrados:',
    hint: `Para usar estes contatos em uma campanha, digite *${REGISTRATION_WORD}* e comece o cadastro.`,
  },
  en: {
    unreadPdf: 'A customer has sent a PDF, which nobody has read yet.',
    promised: 'The assistant has told a customer that somebody of the team sees to this:',
    declined: 'The assistant may not answer what a customer has written. They are waiting for you.',
    unanswered: 'The assistant is unable to answer a customer at the moment. They are waiting for you.',
    leftToStaff: 'It is better to talk to a person about this. Someone from our team will talk to you soon.',
    found: '✅ The file has been read! Contacts found:',
    hint: `To use these contacts in a campaign, type *${REGISTRATION_WORD}* and begin to register it.`,
  },
  es: {
    unreadPdf: 'Un cliente envió un PDF, que todavía nadie ha leído.',
    promised: 'El asistente le dijo a un cliente que alguien del equipo se ocupa de esto:',
    declined: 'El asistente no puede responder a lo que escribió un cliente. Espera por ustedes.',
    unanswered: 'El asistente no logra responderle a un cliente en este momento. Espera por ustedes.',
    leftToStaff: 'Sobre esto es mejor hablar con una persona. Pronto alguien de nuestro equipo hablará contigo.',
    found: '✅ ¡Archivo procesado con éxito! Contactos encontrados:',
    hint: `Para usar estos contactos en una campaña, escribe *${REGISTRATION_WORD}* y comienza el registro.`,
  },
})

/** What a customer writes who wants an appointment, where the owner has no word for it. */
export const wishToBook = byLanguage({
  pt: 'quero marcar um horário',
  en: 'I want to book an appointment',
  es: 'quiero agendar una cita',
})

/** All that stands around a customer's words is Portuguese: to a short "ok" a model would answer in it. */
export const answerLanguage = byLanguage({
  pt: '',
  en: '[Responda em inglês, ou no idioma em que o cliente escreve.]',
  es: '[Responda em espanhol, ou no idioma em que o cliente escreve.]',
})

const MOST_SHOWN = 10

/** What one of the shop's people reads who sends a list of contacts. */
export function sheetPreview(instanceId: string, numbers: string[]): string {
  const { found, hint } = textsOf(instanceId)
  const shown = numbers.slice(0, MOST_SHOWN).join('\n')
  const more = numbers.length > MOST_SHOWN ? '...' : ''
  return `${found} ${numbers.length}\n\n${shown}${more}\n\n${hint}`
}
