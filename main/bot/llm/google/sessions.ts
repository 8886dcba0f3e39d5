import type { Content } from '@google/genai'
import { models } from '../../../../shared/models.ts'
import { MINUTE_MS } from '../../../../shared/units.ts'
import { now } from '../../../clock.ts'
import { settings } from '../../../state.ts'
import { type ChatAddress, ChatMap } from '../../chat/index.ts'

/** A chat's conversation, as every request brings it. */
interface GeminiChatSession {
  model: string
  history: Content[]
  /** Answered messages. */
  messageCount: number
  lastActivity: number
}

const MAX_MESSAGES_PER_SESSION = 50
const MOST_REMEMBERED = 40
const SESSION_TIMEOUT = 30 * MINUTE_MS
const CLEANUP_PERIOD_MS = 10 * MINUTE_MS

const activeChats = new ChatMap<GeminiChatSession>()
setInterval(cleanupInactiveSessions, CLEANUP_PERIOD_MS).unref()

/** The chat's session. One that has answered its share of messages makes room for a new one. */
export function getOrCreateChatSession(chat: ChatAddress): GeminiChatSession {
  const current = activeChats.get(chat)
  const goesOn = current && current.messageCount < MAX_MESSAGES_PER_SESSION
  const session = goesOn ? current : newSession(chat.instanceId)
  session.lastActivity = now()
  activeChats.set(chat, session)
  return session
}

const newSession = (instanceId: string): GeminiChatSession => ({
  model: modelOf(instanceId),
  history: [],
  messageCount: 0,
  lastActivity: now(),
})

/** The model that the owner has chosen. */
export const modelOf = (instanceId: string): string => settings.get(instanceId)!.GEMINI_MODEL || models.GEMINI.initial

/** Keeps an exchange; the oldest ones make room for it. */
export function remember(session: GeminiChatSession, said: Content, answer: string): void {
  session.history = [...session.history, said, { role: 'model', parts: [{ text: answer }] }].slice(-MOST_REMEMBERED)
  session.messageCount++
  session.lastActivity = now()
}

export const clearActiveChatsGemini = (instanceId: string): void => activeChats.deleteInstance(instanceId)

function cleanupInactiveSessions(): void {
  for (const instanceId of settings.keys()) {
    for (const [chatId, { lastActivity }] of activeChats.entries(instanceId)) {
      if (now() - lastActivity > SESSION_TIMEOUT) activeChats.delete({ instanceId, chatId })
    }
  }
}
