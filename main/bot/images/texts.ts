/** A message that begins with it orders a picture. */
export const COMMAND = '/imagem'

export const usage = `Descreva a imagem que você quer gerar.\n\nExemplo: ${COMMAND} um gato tomando café na praia`
export const onlyWithGemini =
  'A geração de imagens só está disponível com o Gemini.\n\nSelecione o Gemini nas configurações do assistente.'
export const drawing = '🎨 Gerando a sua imagem, aguarde um instante…'
export const caption = (prompt: string) => `✅ Imagem gerada com sucesso!\n\n📝 Descrição: ${prompt}`
export const failed =
  'Desculpe, não consegui gerar a sua imagem. Tente de novo em alguns minutos ou descreva-a de outro jeito.'
