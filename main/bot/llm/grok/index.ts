import { formatMessageForAI } from '../../util/index.ts'
import type { ChatMessage, Engine, Question } from '../engine.ts'
import { instructionsForPicture, isSeen, promptWithFiles } from '../file-reply.ts'
import { clearActiveChatsGrok, openConversation, remember } from './conversations.ts'
import { answerPictures, answerWords } from './service.ts'
import { convertAndTranscriptionAudioGrok } from './voice.ts'

/** Answers voice notes as such, where `replyToVoice` answers them like texts. */
export { generateGrokResponse } from './voice.ts'

export const grok: Engine = {
  name: 'GROK',
  reply: mainGrok,
  replyToVoice: mainGrok,
  clearSessions: clearActiveChatsGrok,
  ask,
  reads: { picture: 20 * 2 ** 20 },
  describeImage: processImageMessageGrokTREINAMENTOIA,
  transcribe: convertAndTranscriptionAudioGrok,
}

async function mainGrok(message: ChatMessage): Promise<string> {
  const { instanceId, files = [] } = message
  const conversation = openConversation(message)
  const said = formatMessageForAI(message)
  if (files.length > 0) {
    const pictures = files.filter(isSeen).map(({ content }) => content)
    const question = promptWithFiles(message, said)
    if (pictures.length === 0) return answerWords(instanceId, conversation, question)
    return answerPictures(instanceId, conversation, pictures, question)
  }
  const answer = await answerWords(instanceId, conversation, said)
  remember(conversation, said, answer)
  return answer
}

function processImageMessageGrokTREINAMENTOIA({ content, instanceId }: { content: Buffer; instanceId: string }) {
  const instructions = { role: 'system' as const, content: instructionsForPicture(instanceId) }
  return answerPictures(instanceId, [instructions], [content])
}

function ask({ instanceId, instructions, text, model }: Question): Promise<string> {
  return answerWords(instanceId, [{ role: 'system', content: instructions }], text, { model, isWhole: true })
}
