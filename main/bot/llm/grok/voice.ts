import { settings } from '../../../state.ts'
import type { ChatMessage, Recording } from '../engine.ts'
import { openConversation, remember } from './conversations.ts'
import { answerLimit, answerWords, hear } from './service.ts'

/** Answers the words of a voice note. */
export async function generateGrokResponse({ currentMessage, chatId, instanceId }: ChatMessage): Promise<string> {
  const conversation = openConversation({ instanceId, chatId })
  const said = `O cliente enviou esta mensagem de voz: "${currentMessage}". Responda de forma amigável. Idioma: ${settings.get(instanceId)!.LANG}.`
  const answer = await answerWords(instanceId, conversation, said, { max_completion_tokens: answerLimit(instanceId) })
  remember(conversation, said, answer)
  return answer
}

export const convertAndTranscriptionAudioGrok = ({ bufferAudio, instanceId }: Recording): Promise<string> =>
  hear(instanceId, bufferAudio)
