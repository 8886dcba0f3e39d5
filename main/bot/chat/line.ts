import type { WaSession } from '../../../shared/whatsapp.ts'
import { extractPhoneNumber } from '../../whatsapp/client/index.ts'
import type { ChatContext } from '../turn.ts'
import { dropMessages } from './buffer.ts'

type ChatsAtWork = Pick<ChatContext, 'processingStates' | 'messageTimeouts' | 'activeChatId'>

/** An instance's line to its customers, through all the sessions that it opens. */
interface Line {
  chats: ChatsAtWork
  session?: WaSession
  /** Whoever waits for the next one. */
  next: PromiseWithResolvers<WaSession>
}

const lines = new Map<string, Line>()

function lineOf(instanceId: string): Line {
  const known = lines.get(instanceId)
  if (known) return known
  const chats = { processingStates: new Map(), messageTimeouts: new Map(), activeChatId: new Set<string>() }
  const line: Line = { chats, next: Promise.withResolvers() }
  lines.set(instanceId, line)
  return line
}

export const chatsAtWork = (instanceId: string): ChatsAtWork => lineOf(instanceId).chats

/** The session to send through; none during a drop. */
export const currentSession = (instanceId: string): WaSession | undefined => lines.get(instanceId)?.session

/** What stands in a session's place now; never a session of another account that was paired after a log-out. */
export function renewed(session: WaSession, instanceId: string): WaSession {
  const current = currentSession(instanceId)
  return current && accountOf(current) === accountOf(session) ? current : session
}

const accountOf = ({ user }: WaSession) => extractPhoneNumber(user?.id)

/** The session to send through; during a drop, as soon as there is one again. */
export async function openLine(instanceId: string): Promise<WaSession> {
  const { session, next } = lineOf(instanceId)
  return session ?? next.promise
}

export function lineOpened(instanceId: string, session: WaSession): void {
  const line = lineOf(instanceId)
  line.session = session
  line.next.resolve(session)
}

/** A turn may hang on the lost session for good: its chat is free again. What waits goes on waiting. */
export function lineLost(instanceId: string): void {
  const line = lineOf(instanceId)
  if (!line.session) return
  line.session = undefined
  line.next = Promise.withResolvers()
  line.chats = { ...line.chats, processingStates: new Map() }
}

/** The instance answers nobody any more. */
export function lineEnded(instanceId: string): void {
  for (const timer of lines.get(instanceId)?.chats.messageTimeouts.values() ?? []) timer.cancel()
  lines.delete(instanceId)
  dropMessages(instanceId)
}
