import { specialists } from '../../../../shared/models.ts'
import { generateContent, inlineDataOf } from './service.ts'

/** Draws a picture. */
export async function generateImageGemini({ prompt, instanceId }: { prompt: string; instanceId: string }) {
  const model = specialists.GEMINI.picture
  console.log(`🎨 Gerando imagem com ${model}: ${prompt.slice(0, 50)}...`)
  const response = await generateContent(instanceId, {
    model,
    contents: [{ role: 'user', parts: [{ text: prompt }] }],
  })
  const picture = inlineDataOf(response)
  if (!picture) throw new Error(`Nenhuma imagem veio na resposta (${response.candidates?.[0]?.finishReason})`)
  console.log(`✅ Imagem gerada: ${picture.length} bytes`)
  return picture
}
