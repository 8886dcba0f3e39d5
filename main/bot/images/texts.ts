import { byLanguage } from '../util/index.ts'

/** A message that begins with it orders a picture. */
export const COMMAND = '/imagem'

/** The answers to a customer who orders a picture. */
export const textsOf = byLanguage({
  pt: {
    usage: `Descreva a imagem que você quer gerar.\n\nExemplo: ${COMMAND} um gato tomando café na praia`,
    onlyWithGemini:
      'A geração de imagens só está disponível com o Gemini.\n\nSelecione o Gemini nas configurações do assistente.',
    drawing: '🎨 Gerando a sua imagem, aguarde um instante…',
    caption: (prompt: string) => `✅ Imagem gerada com sucesso!\n\n📝 Descrição: ${prompt}`,
    failed: 'Desculpe, não consegui gerar a sua imagem. Tente de novo em alguns minutos ou descreva-a de outro jeito.',
  },
  en: {
    usage: `Describe the picture that you would like.\n\nExample: ${COMMAND} a cat having coffee on the beach`,
    onlyWithGemini: 'Pictures can only be made with Gemini.\n\nChoose Gemini in the assistant’s settings.',
    drawing: '🎨 Making your picture, one moment please…',
    caption: prompt => `✅ Here is your picture!\n\n📝 Description: ${prompt}`,
    failed: 'Sorry, I could not make your picture. Try again in a few minutes or describe it in another way.',
  },
  es: {
    usage: `Describe la imagen que quieres generar.\n\nEjemplo: ${COMMAND} un gato tomando café en la playa`,
    onlyWithGemini:
      'Solo se pueden generar imágenes con Gemini.\n\nSelecciona Gemini en la configuración del asistente.',
    drawing: '🎨 Generando tu imagen, espera un momento…',
    caption: prompt => `✅ ¡Imagen generada con éxito!\n\n📝 Descripción: ${prompt}`,
    failed: 'Lo siento, no pude generar tu imagen. Inténtalo de nuevo en unos minutos o descríbela de otra manera.',
  },
})
