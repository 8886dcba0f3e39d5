import type { SessionEvents } from '../../../shared/whatsapp.ts'

type NewMessages = SessionEvents['messages.upsert']

/**
 * What was written during a drop arrives late and still wants an answer: it counts as new. What is older than `since`, in
 * milliseconds of WhatsApp's time, was written before the account was to be connected.
 */
export function byAge({ type, messages }: NewMessages, since: number): NewMessages[] {
  if (type === 'notify') return [{ type, messages }]
  const first = Math.floor(since / 1000)
  const isNew = ({ messageTimestamp }: NewMessages['messages'][number]) => Number(messageTimestamp) >= first
  return [
    { type: 'append', messages: messages.filter(message => !isNew(message)) },
    { type: 'notify', messages: messages.filter(isNew) },
  ]
}
