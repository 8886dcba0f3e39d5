import type { SessionEvents } from '../../../shared/whatsapp.ts'

type NewMessages = SessionEvents['messages.upsert']

/**
 * What was written during a drop arrives late and still wants an answer: it counts as new. What is older than the
 * account's first connection, in milliseconds of WhatsApp's time, was written before the application ran.
 */
export function missedAsNew(event: NewMessages, firstOpened = Infinity): NewMessages {
  if (event.type === 'notify') return event
  const first = Math.floor(firstOpened / 1000)
  const missed = event.messages.filter(({ messageTimestamp }) => Number(messageTimestamp) >= first)
  return missed.length > 0 ? { type: 'notify', messages: missed } : event
}
