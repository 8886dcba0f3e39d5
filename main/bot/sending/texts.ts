import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import { forWhatsApp, messagesOf } from '../util/index.ts'
import { type Manner, post, type Recipient } from './post.ts'

const PAUSE_PER_CHARACTER_MS = 50
const LONGEST_PAUSE_MS = 2000

/** Types and sends a text; nothing where there is none. False when it was held back for a person. */
export async function sendMessage(order: Recipient & Manner & { messageToSend: string }): Promise<boolean> {
  const { chatId, messageToSend } = order
  const text = messageToSend.trim()
  if (!text) return true
  return post(order, { text }, async session => {
    await session.sendPresenceUpdate('composing', chatId)
    await delay(Math.min(messageToSend.length * PAUSE_PER_CHARACTER_MS, LONGEST_PAUSE_MS))
  })
}

/** Sends an answer in as many messages as the owner likes, until it is through or a person takes over. */
export async function sendSplitMessages({
  answer,
  ...recipient
}: Recipient & Manner & { answer: string }): Promise<boolean> {
  const isCutFine = settings.get(recipient.instanceId)!.QUEBRAR_MENSAGENS === true
  for (const messageToSend of messagesOf(forWhatsApp(answer), isCutFine)) {
    if (!(await sendMessage({ ...recipient, messageToSend }))) return false
  }
  return true
}
