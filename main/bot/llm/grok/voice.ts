import { settings } from '../../../state.ts'
import { apologies } from '../apologies.ts'
import type { ChatMessage, Recording } from '../engine.ts'
import { openConversation, remember } from './conversations.ts'
import { answerLimit, answerWords, hear, orFail } from './service.ts'

/** Answers the words of a voice note, with an apology where there is no answer. */
export async function generateGrokResponse({ currentMessage, chatId, instanceId }: ChatMessage): Promise<string> {
  try {
    const conversation = openConversation(instanceId, chatId)
    const said = `O cliente enviou esta mensagem de voz: "${currentMessage}". Responda de forma amigável. Idioma: ${settings.get(instanceId)!.LANG}.`
    console.log('🎤 Pedindo ao Grok a resposta à mensagem de voz')
    const answer = await answerWords(instanceId, conversation, said, { max_completion_tokens: answerLimit(instanceId) })
    if (!answer?.trim()) throw new Error('A resposta veio vazia')
    remember(conversation, said, answer)
    return answer.trim()
  } catch (error) {
    console.error('❌ Erro ao gerar a resposta com o Grok:', error)
    return apologies.failedReply
  }
}

export const convertAndTranscriptionAudioGrok = ({ bufferAudio, instanceId }: Recording): Promise<string> =>
  orFail('Audio transcription with Grok failed', () => hear(instanceId, bufferAudio))
