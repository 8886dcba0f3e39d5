import { engineInstructions } from '../../../shared/engines.ts'
import { told } from '../../../shared/told.ts'
import { saveSettings, storedSettings } from '../../settings/index.ts'
import { ownersLanguage } from '../../shell/index.ts'
import { settings } from '../../state.ts'

const HEADING = 'Use o conteúdo a seguir como material de treinamento:'

/** Of today's models some read 256,000 tokens, of about three letters each; the conversation needs room beside them. */
const MOST_LETTERS = 600_000

/** An engine answers nobody whose instructions are longer than what its model reads. */
export function checkLength(instructions: string): void {
  if (instructions.length > MOST_LETTERS) throw new Error(told.tooLong)
}

/** Puts a text behind what the engine that the owner trains has been told so far. */
export async function addToInstructions(instanceId: string, text: string): Promise<void> {
  try {
    const isNothing = ['', (await ownersLanguage())(told.pdfWithoutText)].includes(text.trim())
    if (isNothing) throw new Error(told.nothingToTrain)
    const engine = settings.get(instanceId)?.IA_SELECIONADA_TREINAR_IA ?? ''
    if (!Object.hasOwn(engineInstructions, engine)) throw new Error(told.chooseEngine)
    const key = engineInstructions[engine as keyof typeof engineInstructions]
    const stored = storedSettings(instanceId)
    const instructions = `\n      ${stored[key] ?? ''}\n      ${HEADING}\n      ${text}\n    `
    checkLength(instructions)
    saveSettings(instanceId, { ...stored, [key]: instructions })
    console.log(`✅ ${key} da instância ${instanceId} recebeu o treinamento: ${text.length} caracteres`)
  } catch (error) {
    console.error(`❌ Erro ao treinar a IA da instância ${instanceId}:`, error)
    throw error
  }
}
