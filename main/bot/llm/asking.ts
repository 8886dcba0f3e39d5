import { settings } from '../../state.ts'
import type { Question } from './engine.ts'
import { engineNamed } from './engines.ts'

/** What the account's model answers to a question of the application; nothing where none can tell, for whatever reason. */
export async function findOut(question: Question): Promise<string | undefined> {
  try {
    return await engineNamed(settings.get(question.instanceId)!.AI_SELECTED).ask?.(question)
  } catch (error) {
    console.error('❌ O modelo não respondeu a uma pergunta do aplicativo:', error)
    return undefined
  }
}
