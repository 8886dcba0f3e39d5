import type { InstanceSettings } from '../../../../shared/settings.ts'
import { settings } from '../../../state.ts'
import { type ChatAddress, ChatMap } from '../../chat/index.ts'

/** A conversation as every request brings it, opened by the owner's instructions. */
export type GrokChatSession = { role: 'system' | 'user' | 'assistant'; content: string }[]

const activeChats = new ChatMap<GrokChatSession>()

/** The chat's conversation, with the instructions that the owner has saved last. */
export function openConversation(chat: ChatAddress): GrokChatSession {
  const conversation = activeChats.get(chat) ?? []
  conversation[0] = openingOf(chat.instanceId)
  activeChats.set(chat, conversation)
  return conversation
}

export const clearActiveChatsGrok = (instanceId: string): void => activeChats.deleteInstance(instanceId)

/** Every conversation holds the owner's instructions, which may be as long as a book: one copy serves them all. */
const openings = new WeakMap<InstanceSettings, GrokChatSession[number]>()

function openingOf(instanceId: string): GrokChatSession[number] {
  const record = settings.get(instanceId)!
  const opening = openings.get(record) ?? newOpening(record)
  openings.set(record, opening)
  return opening
}

const newOpening = ({ GROK_PROMPT, GROK_TOKENS }: InstanceSettings): GrokChatSession[number] => ({
  role: 'system',
  content: `
  ${GROK_PROMPT}
Importante: a sua resposta deve caber em ${GROK_TOKENS} tokens. Seja breve o bastante para terminá-la dentro desse limite.
  `,
})

const MOST_REMEMBERED = 200

/** The service refuses every later request that brings a message without text, so only words on both sides count. */
export function remember(conversation: GrokChatSession, said: string, answer: string): void {
  if (!said.trim() || !answer.trim()) return
  conversation.push({ role: 'user', content: said }, { role: 'assistant', content: answer })
  if (conversation.length > MOST_REMEMBERED + 1) conversation.splice(1, 2)
}
