import { settings } from '../../../state.ts'
import { formatMessageForAI } from '../../util/index.ts'
import type { ChatMessage, Engine, Exchange, Question, ReceivedFile } from '../engine.ts'
import { promptForFile, promptForTraining } from '../file-reply.ts'
import { clearActiveChatsGrok, newConversation, openConversation, remember } from './conversations.ts'
import { answerPicture, answerWords } from './service.ts'
import { convertAndTranscriptionAudioGrok } from './voice.ts'

/** Beside the engine's own way, which answers voice notes like texts. */
export { generateGrokResponse } from './voice.ts'

export const grok: Engine = {
  name: 'GROK',
  reply: mainGrok,
  replyToVoice: mainGrok,
  clearSessions: clearActiveChatsGrok,
  transcribe: convertAndTranscriptionAudioGrok,
  image: { read: processImageMessageGrok, gives: 'answer', answersWhole: true },
  describeImage: processImageMessageGrokTREINAMENTOIA,
  rememberExchange,
  ask,
}

async function mainGrok({ currentMessage, chatId, instanceId, chatName }: ChatMessage): Promise<string> {
  const conversation = openConversation({ instanceId, chatId })
  const said = formatMessageForAI({ currentMessage, chatName })
  const answer = await answerWords(instanceId, conversation, said)
  remember(conversation, said, answer)
  return answer
}

/** Answers a customer's picture within the chat's conversation. */
function processImageMessageGrok({ content, caption, chatId, instanceId }: ReceivedFile): Promise<string> {
  const conversation = openConversation({ instanceId, chatId })
  const question = `${promptForFile(caption)}\n\nEscreva a sua resposta no idioma ${settings.get(instanceId)!.LANG}`
  return answerPicture(instanceId, conversation, content, question)
}

function rememberExchange({ said, answer, ...chat }: Exchange): void {
  remember(openConversation(chat), said, answer)
}

function processImageMessageGrokTREINAMENTOIA({
  content,
  instanceId,
}: Pick<ReceivedFile, 'content' | 'instanceId'>): Promise<string> {
  return answerPicture(instanceId, [], content, promptForTraining(instanceId), true)
}

async function ask({ text, instanceId, label, instructions = '', model, isWhole }: Question) {
  if (isWhole) return answerWords(instanceId, [{ role: 'system', content: instructions }], text, { model, isWhole })
  const said = formatMessageForAI({ currentMessage: text, chatName: label })
  return answerWords(instanceId, newConversation(instanceId), said, { model })
}
