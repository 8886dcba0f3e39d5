import { settings } from '../../../state.ts'
import type { ChatMessage, Recording } from '../engine.ts'
import { openConversation, remember } from './conversations.ts'
import { answerWords, hear } from './service.ts'

/** Answers the words of a voice note. */
export async function generateGrokResponse({ currentMessage, chatId, instanceId }: ChatMessage): Promise<string> {
  const { LANG, GROK_TOKENS } = settings.get(instanceId)!
  const conversation = openConversation({ instanceId, chatId })
  const said = `O cliente enviou esta mensagem de voz: "${currentMessage}". Responda de forma amigável. Idioma: ${LANG}.`
  const answer = await answerWords(instanceId, conversation, said, {
    max_completion_tokens: Number(GROK_TOKENS) || 1000,
  })
  remember(conversation, said, answer)
  return answer
}

export const convertAndTranscriptionAudioGrok = ({ bufferAudio, instanceId }: Recording): Promise<string> =>
  hear(instanceId, bufferAudio)
