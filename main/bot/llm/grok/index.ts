import { formatMessageForAI } from '../../util/index.ts'
import type { ChatMessage, Engine, Exchange, Question } from '../engine.ts'
import { instructionsForPicture, isSeen, promptWithFiles } from '../file-reply.ts'
import { clearActiveChatsGrok, openConversation, remember } from './conversations.ts'
import { answerPictures, answerWords } from './service.ts'
import { convertAndTranscriptionAudioGrok } from './voice.ts'

/** Beside the engine's own way, which answers voice notes like texts. */
export { generateGrokResponse } from './voice.ts'

export const grok: Engine = {
  name: 'GROK',
  reply: mainGrok,
  replyToVoice: mainGrok,
  clearSessions: clearActiveChatsGrok,
  transcribe: convertAndTranscriptionAudioGrok,
  reads: { picture: 20 * 2 ** 20 },
  describeImage: processImageMessageGrokTREINAMENTOIA,
  rememberExchange,
  ask,
}

async function mainGrok({ currentMessage, chatName, files, ...chat }: ChatMessage): Promise<string> {
  const conversation = openConversation(chat)
  const said = formatMessageForAI({ currentMessage, chatName })
  if (files?.length) {
    const pictures = files.filter(isSeen).map(({ content }) => content)
    const question = promptWithFiles({ ...chat, files }, said)
    if (pictures.length === 0) return answerWords(chat.instanceId, conversation, question)
    return answerPictures(chat.instanceId, conversation, pictures, question)
  }
  const answer = await answerWords(chat.instanceId, conversation, said)
  remember(conversation, said, answer)
  return answer
}

function rememberExchange({ said, answer, ...chat }: Exchange): void {
  remember(openConversation(chat), said, answer)
}

function processImageMessageGrokTREINAMENTOIA({ content, instanceId }: { content: Buffer; instanceId: string }) {
  const instructions = { role: 'system' as const, content: instructionsForPicture(instanceId) }
  return answerPictures(instanceId, [instructions], [content])
}

function ask({ instanceId, instructions, text, model }: Question): Promise<string> {
  return answerWords(instanceId, [{ role: 'system', content: instructions }], text, { model, isWhole: true })
}
