import { settings } from '../../state.ts'
import type { Question } from './engine.ts'
import { engineNamed } from './engines.ts'
import { patience, within } from './patience.ts'

/** The answer of the account's model to a question of the application; nothing where it fails, for whatever reason. */
export async function findOut(question: Question): Promise<string | undefined> {
  try {
    const { ask } = engineNamed(settings.get(question.instanceId)!.AI_SELECTED)
    if (!ask) return undefined
    const answer = await within(patience.beside, () => ask(question))
    console.log('🔍 Resposta do modelo ao aplicativo:', answer)
    return answer
  } catch (error) {
    console.error('❌ O modelo não respondeu a uma pergunta do aplicativo:', error)
    return undefined
  }
}
