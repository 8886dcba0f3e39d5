import type { SessionEvents } from '../../../shared/whatsapp.ts'

type NewMessages = SessionEvents['messages.upsert']

/**
 * What was written during a drop arrives late and still wants an answer: it counts as new. What is older than the
 * instance's first connection, in seconds since 1970, was written before the application ran.
 */
export function withMissedMessages({ type, messages }: NewMessages, firstOpened = Infinity): NewMessages {
  if (type === 'notify') return { type, messages }
  const isMissed = ({ messageTimestamp }: (typeof messages)[number]) => Number(messageTimestamp) >= firstOpened
  return { type: 'notify', messages: messages.filter(isMissed) }
}
