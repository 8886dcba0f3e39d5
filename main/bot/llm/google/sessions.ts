import type { Content } from '@google/genai'
import { models } from '../../../../shared/models.ts'
import { MINUTE_MS } from '../../../../shared/units.ts'
import { now } from '../../../clock.ts'
import { settings } from '../../../state.ts'
import { type ChatAddress, ChatMap } from '../../chat/index.ts'

/** A chat's conversation, as every request brings it. */
interface GeminiChatSession {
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

/** Opens the chat's session, or goes on with the one that there is. */
export function initializeNewAIChatSessionGemini(instanceId: string, chatId: string): GeminiChatSession {
  const chat = { instanceId, chatId }
  const session = activeChats.get(chat) ?? newSession()
  session.lastActivity = now()
  activeChats.set(chat, session)
  return session
}

/** The chat's session. One that has answered its share of messages makes room for a new one. */
export function getOrCreateChatSession(chat: ChatAddress): GeminiChatSession {
  const { messageCount = 0 } = activeChats.get(chat) ?? {}
  if (messageCount >= MAX_MESSAGES_PER_SESSION) activeChats.delete(chat)
  return initializeNewAIChatSessionGemini(chat.instanceId, chat.chatId)
}

const newSession = (): GeminiChatSession => ({ history: [], messageCount: 0, lastActivity: now() })

/** The model that the owner has chosen. */
export const modelOf = (instanceId: string): string => settings.get(instanceId)!.GEMINI_MODEL || models.GEMINI.initial

/** The conversation goes on from what the model was asked and its answer. The oldest exchanges make room for them. */
export function remember(session: GeminiChatSession, asked: Content[], answer: string): void {
  session.history = [...asked, { role: 'model', parts: [{ text: answer }] }].slice(-MOST_REMEMBERED)
  session.messageCount++
  session.lastActivity = now()
}

export const clearActiveChatsGemini = (instanceId: string): void => activeChats.deleteInstance(instanceId)

/** Every chat's session, of all accounts. */
const allSessions = () =>
  [...settings.keys()].flatMap(instanceId =>
    activeChats.entries(instanceId).map(([chatId, { lastActivity }]) => ({ instanceId, chatId, lastActivity })),
  )

function cleanupInactiveSessions(): void {
  for (const session of allSessions()) if (now() - session.lastActivity > SESSION_TIMEOUT) activeChats.delete(session)
}

/** How many sessions there are, and which were used last and longest ago. */
export function getSessionStats() {
  const sessions = allSessions().sort((one, other) => one.lastActivity - other.lastActivity)
  const keys = sessions.map(({ chatId, instanceId }) => `${chatId}-${instanceId}`)
  const byInstance = Object.entries(Object.groupBy(sessions, ({ instanceId }) => instanceId))
  return {
    totalSessions: sessions.length,
    sessionsByInstance: Object.fromEntries(byInstance.map(([instanceId, own]) => [instanceId, own!.length])),
    oldestSession: keys.at(0) ?? null,
    newestSession: keys.at(-1) ?? null,
  }
}
