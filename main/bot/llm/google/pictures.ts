import { specialists } from '../../../../shared/models.ts'
import { generateContent, inlineDataOf } from './service.ts'

export async function generateImageGemini({ prompt, instanceId }: { prompt: string; instanceId: string }) {
  const response = await generateContent(instanceId, {
    model: specialists.GEMINI.picture,
    contents: [{ role: 'user', parts: [{ text: prompt }] }],
  })
  const picture = inlineDataOf(response)
  if (!picture) throw new Error(`Nenhuma imagem veio na resposta (${response.candidates?.[0]?.finishReason})`)
  return picture
}
