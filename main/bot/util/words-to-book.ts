import { settings } from '../../state.ts'
import { byLanguage } from './languages.ts'

const wishToBook = byLanguage({
  pt: 'quero marcar um horário',
  en: 'I want to book an appointment',
  es: 'quiero agendar una cita',
})

/** The words that lead every customer to the booking's menu: the owner's, or a wish that each model understands. */
export function wordsToBook(instanceId: string): string {
  const { AGENDAMENTO_COM_IA, PALAVRA_CHAVE } = settings.get(instanceId)!
  return AGENDAMENTO_COM_IA === false ? PALAVRA_CHAVE.trim() : wishToBook(instanceId)
}
