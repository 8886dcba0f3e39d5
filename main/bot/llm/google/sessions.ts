import type { Content } from '@google/genai'
import { models } from '../../../../shared/models.ts'
import { settings } from '../../../state.ts'
import { createSessions } from '../sessions.ts'
import { geminiKey } from './service.ts'

/** A chat's conversation, as every request brings it. */
export interface GeminiChatSession {
  model: string
  history: Content[]
  /** Answered messages. */
  messageCount: number
  lastActivity: number
}

const MAX_MESSAGES_PER_SESSION = 50
const MOST_REMEMBERED = 40
const SESSION_TIMEOUT = 30 * 60_000
const CLEANUP_PERIOD_MS = 10 * 60_000

const activeChats = createSessions<GeminiChatSession>()
setInterval(cleanupInactiveSessions, CLEANUP_PERIOD_MS).unref()

export async function initializeNewAIChatSessionGemini(instanceId: string, chatId: string): Promise<void> {
  geminiKey(instanceId)
  getOrCreateChatSession(instanceId, chatId)
}

/** The chat's session; one that has answered its share of messages makes room for a new one. */
export function getOrCreateChatSession(instanceId: string, chatId: string): GeminiChatSession {
  const sessions = activeChats.of(instanceId)
  const known = sessions.get(chatId)
  const session = known && known.messageCount < MAX_MESSAGES_PER_SESSION ? known : newSession(instanceId)
  session.lastActivity = Date.now()
  sessions.set(chatId, session)
  return session
}

export function newSession(instanceId: string): GeminiChatSession {
  const model = settings.get(instanceId)!.GEMINI_MODEL || models.GEMINI.initial
  return { model, history: [], messageCount: 0, lastActivity: Date.now() }
}

/** Keeps an exchange; the oldest ones make room for it. */
export function remember(session: GeminiChatSession, said: Content, answer: string): void {
  session.history = [...session.history, said, { role: 'model', parts: [{ text: answer }] }].slice(-MOST_REMEMBERED)
  session.messageCount++
  session.lastActivity = Date.now()
}

export async function clearActiveChatsGemini(instanceId: string): Promise<void> {
  activeChats.forget(instanceId)
}

function cleanupInactiveSessions(): void {
  const now = Date.now()
  for (const [, sessions] of activeChats.all()) {
    for (const [chatId, { lastActivity }] of sessions) {
      if (now - lastActivity > SESSION_TIMEOUT) sessions.delete(chatId)
    }
  }
}

/** How many sessions there are, and which were used last and longest ago. */
export function getSessionStats() {
  const instances = [...activeChats.all()].filter(([, sessions]) => sessions.size > 0)
  const byActivity = instances
    .flatMap(([instanceId, sessions]) =>
      [...sessions].map(([chatId, { lastActivity }]) => ({ key: `${chatId}-${instanceId}`, lastActivity })),
    )
    .sort((one, other) => one.lastActivity - other.lastActivity)
  return {
    totalSessions: byActivity.length,
    sessionsByInstance: Object.fromEntries(instances.map(([instanceId, { size }]) => [instanceId, size])),
    oldestSession: byActivity.at(0)?.key ?? null,
    newestSession: byActivity.at(-1)?.key ?? null,
  }
}
