import { byLanguage, FileTooLarge } from '../util/index.ts'
import { Declined, ServiceError, troubleOf } from './failures.ts'

export const apologies = byLanguage({
  pt: {
    answer: 'Desculpe, houve um problema. Por favor, tente novamente em instantes.',
    voiceNote: 'Desculpe, não consegui ouvir o seu áudio. Você pode enviá-lo de novo ou escrever?',
    file: 'Desculpe, não consegui ver o que você enviou. Você pode enviar de novo ou escrever do que precisa?',
    tooLarge: 'Desculpe, esse arquivo é grande demais para mim. Você pode enviar um menor, de até 20 MB?',
    declined: 'Desculpe, não encontrei uma resposta adequada para a sua mensagem.',
  },
  en: {
    answer: 'Sorry, something went wrong. Please try again in a moment.',
    voiceNote: 'Sorry, I could not hear your voice message. Could you send it again or write to me?',
    file: 'Sorry, I could not see what you sent. Could you send it again or write what you need?',
    tooLarge: 'Sorry, that file is too large for me. Could you send a smaller one, up to 20 MB?',
    declined: 'Sorry, I have no suitable answer to your message.',
  },
  es: {
    answer: 'Lo siento, hubo un problema. Por favor, inténtalo de nuevo en unos instantes.',
    voiceNote: 'Lo siento, no pude escuchar tu audio. ¿Puedes enviarlo de nuevo o escribirme?',
    file: 'Lo siento, no pude ver lo que enviaste. ¿Puedes enviarlo de nuevo o escribir lo que necesitas?',
    tooLarge: 'Lo siento, ese archivo es demasiado grande para mí. ¿Puedes enviar uno más pequeño, de hasta 20 MB?',
    declined: 'Lo siento, no encontré una respuesta adecuada para tu mensaje.',
  },
})

const TOO_LARGE = 413

/**
 * The apology for an answer that a model has failed to give. There is none where only the owner can help: without a
 * usable key there is no assistant that could apologise.
 */
export function apologyFor(
  instanceId: string,
  failure: unknown,
  wanted: 'answer' | 'voiceNote' | 'file',
): string | undefined {
  console.error('❌ O cliente ficou sem o que pediu ao modelo:', failure)
  const trouble = troubleOf(failure)
  if (trouble && trouble !== 'outage') return undefined
  const texts = apologies(instanceId)
  if (failure instanceof Declined && wanted === 'answer') return texts.declined
  const isTooLarge =
    failure instanceof FileTooLarge || (failure instanceof ServiceError && failure.status === TOO_LARGE)
  return isTooLarge ? texts.tooLarge : texts[wanted]
}
