import type { SessionEvents } from '../../../shared/whatsapp.ts'

type NewMessages = SessionEvents['messages.upsert']

/**
 * What was written during a drop arrives late and still wants an answer: it counts as new. What is older than the
 * instance's first connection, in seconds since 1970, was written before the application ran.
 */
export function missedAsNew(event: NewMessages, firstOpened = Infinity): NewMessages {
  if (event.type === 'notify') return event
  const missed = event.messages.filter(({ messageTimestamp }) => Number(messageTimestamp) >= firstOpened)
  return missed.length > 0 ? { type: 'notify', messages: missed } : event
}
