import { saveSettings, storedSettings } from '../../settings/index.ts'
import { settings } from '../../state.ts'

const instructionsOf = {
  GPT: 'OPENAI_ASSISTANT_INSTRUCTIONS',
  GEMINI: 'GEMINI_PROMPT',
  GROK: 'GROK_PROMPT',
} as const

const HEADING = 'Use o conteúdo a seguir como material de treinamento:'

/** Puts a text behind what the engine that the owner trains has been told so far. */
export function addToInstructions(instanceId: string, text: string): void {
  try {
    if (!text.trim()) throw new Error('Não há texto para treinar a IA.')
    const engine = settings.get(instanceId)?.IA_SELECIONADA_TREINAR_IA ?? ''
    if (!Object.hasOwn(instructionsOf, engine)) throw new Error('Escolha o modelo de IA para o treinamento.')
    const key = instructionsOf[engine as keyof typeof instructionsOf]
    const stored = storedSettings(instanceId)
    const instructions = `\n      ${stored[key] ?? ''}\n      ${HEADING}\n      ${text}\n    `
    saveSettings(instanceId, { ...stored, [key]: instructions })
    console.log(`✅ ${key} da instância ${instanceId} recebeu o treinamento:`, text)
  } catch (error) {
    console.error(`❌ Erro ao treinar a IA da instância ${instanceId}:`, error)
    throw error
  }
}
