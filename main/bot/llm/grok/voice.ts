import { settings } from '../../../state.ts'
import { apologies } from '../apologies.ts'
import type { ChatMessage, Recording } from '../engine.ts'
import { openai } from '../openai/index.ts'
import { openConversation, remember } from './conversations.ts'
import { answerLimit, answerRecording, answerWords, orFail } from './service.ts'

/** Answers the words of a voice note, with an apology where there is no answer. */
export async function generateGrokResponse({ currentMessage, chatId, instanceId }: ChatMessage): Promise<string> {
  try {
    const conversation = openConversation(instanceId, chatId)
    const said = `O cliente enviou esta mensagem de voz: "${currentMessage}". Responda de forma amigável. Idioma: ${settings.get(instanceId)!.LANG}.`
    console.log('🎤 Pedindo ao Grok a resposta à mensagem de voz')
    const answer = await answerWords(instanceId, conversation, said, { max_tokens: answerLimit(instanceId) })
    if (!answer?.trim()) throw new Error('A resposta veio vazia')
    remember(conversation, said, answer)
    return answer.trim()
  } catch (error) {
    console.error('❌ Erro ao gerar a resposta com o Grok:', error)
    return apologies.failedReply
  }
}

/** The words of a voice note, heard by OpenAI where the owner has set it up. The conversation keeps what Grok hears. */
export async function convertAndTranscriptionAudioGrok(recording: Required<Recording>) {
  const { bufferAudio, chatId, instanceId } = recording
  const conversation = openConversation(instanceId, chatId)
  const { OPENAI_KEY, OPENAI_ASSISTANT, LANG } = settings.get(instanceId)!
  if (OPENAI_KEY && OPENAI_ASSISTANT) return openai.transcribe(recording)
  const text = await orFail('Audio transcription with Grok failed', () =>
    answerRecording(instanceId, conversation, bufferAudio, `Por favor, transcreva este áudio. Idioma: ${LANG}`),
  )
  remember(conversation, '[Transcrição do áudio que o cliente enviou]', text)
  return text
}
