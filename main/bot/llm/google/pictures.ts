import { specialists } from '../../../../shared/models.ts'
import { generateContent, inlineDataOf } from './service.ts'

/** Draws a picture. Its errors are worded for the customer who has ordered it. */
export async function generateImageGemini({ prompt, instanceId }: { prompt: string; instanceId: string }) {
  const model = specialists.GEMINI.picture
  try {
    console.log(`🎨 Gerando imagem com ${model}: ${prompt.slice(0, 50)}...`)
    const response = await generateContent(instanceId, {
      model,
      contents: [{ role: 'user', parts: [{ text: prompt }] }],
    })
    const picture = inlineDataOf(response)
    if (!picture) throw new Error('nenhuma imagem veio na resposta')
    console.log(`✅ Imagem gerada: ${picture.length} bytes`)
    return picture
  } catch (error) {
    console.error(`❌ Erro ao gerar a imagem com ${model}:`, error)
    throw new Error(excuse((error as Error).message))
  }
}

function excuse(problem: string): string {
  if (problem.includes('API key')) return 'A chave da API do Gemini não está configurada ou não é válida.'
  if (problem.includes('quota')) return 'O limite de uso da API do Gemini foi excedido.'
  return `Não foi possível gerar a imagem: ${problem}`
}
