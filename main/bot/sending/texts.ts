import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import { forWhatsApp, messagesOf } from '../util/index.ts'
import { type Manner, post, type Recipient } from './post.ts'

const PAUSE_PER_CHARACTER_MS = 50
const LONGEST_PAUSE_MS = 2000

interface Text extends Manner {
  messageToSend: string
  /** The model that answers in the chat has written it. */
  isByModel?: boolean
}

/** Types and sends a text; nothing where it is blank. False when it was held back. */
export async function sendMessage(to: Recipient, { messageToSend, ...manner }: Text): Promise<boolean> {
  const text = messageToSend.trim()
  if (!text) return true
  return post(to, {
    ...manner,
    content: { text },
    words: text,
    async prepare(session) {
      await session.sendPresenceUpdate('composing', to.chatId)
      await delay(Math.min(messageToSend.length * PAUSE_PER_CHARACTER_MS, LONGEST_PAUSE_MS))
    },
  })
}

/** Sends a model's answer in as many messages as the owner likes, until it is through or a person takes over. */
export async function sendSplitMessages(to: Recipient, answer: string): Promise<boolean> {
  const isCutFine = settings.get(to.instanceId)!.QUEBRAR_MENSAGENS === true
  for (const messageToSend of messagesOf(forWhatsApp(answer), isCutFine)) {
    if (!(await sendMessage(to, { messageToSend, isByModel: true }))) return false
  }
  return true
}
