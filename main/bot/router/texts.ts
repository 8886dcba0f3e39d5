import { byLanguage } from '../util/index.ts'

/** Asks for a message that nobody could decrypt. */
export const requestToSendAgain = byLanguage({
  pt: 'Sua última mensagem chegou ilegível para mim. Você pode enviá-la de novo, por favor?',
  en: 'I could not read your last message. Could you send it again, please?',
  es: 'No pude leer tu último mensaje. ¿Puedes enviarlo de nuevo, por favor?',
})
