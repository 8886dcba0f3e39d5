import { settings } from '../../state.ts'
import type { ChatMessage, Speech } from '../llm/index.ts'
import { completeEngine } from '../llm/index.ts'

const engineOf = (instanceId: string) => completeEngine(settings.get(instanceId)?.AI_SELECTED)

/** What is said to somebody who hears the answer. */
export async function generateTextResponseSelector(message: ChatMessage): Promise<string | undefined> {
  const engine = engineOf(message.instanceId)
  console.log('🤖 A resposta em voz é escrita com:', engine.name)
  return engine.replyToVoice(message)
}

/** Gives the path of the sound file, which the caller deletes. */
export const generateAudioResponseSelector = (speech: Speech): Promise<string> =>
  engineOf(speech.instanceId).speak(speech)
