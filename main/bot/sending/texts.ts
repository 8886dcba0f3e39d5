import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import { forWhatsApp, messagesOf } from '../util/index.ts'
import { keep, type Manner, post, type Recipient } from './post.ts'

const PAUSE_PER_CHARACTER_MS = 50
const LONGEST_PAUSE_MS = 2000

/** Types and sends a text; nothing where there is none. False when it was held back for a person. */
export const sendMessage = ({
  messageToSend,
  ...to
}: Recipient & Manner & { messageToSend: string }): Promise<boolean> => sendTexts(to, [messageToSend])

/** Sends texts one after another, of which so many have gone out before, until a person takes over. */
export async function sendTexts(to: Recipient & Manner, texts: string[], said = 0): Promise<boolean> {
  for (const [index, text] of texts.entries()) {
    if (index < said) to.floor?.answer?.idOf(text.trim())
    else {
      keep(to, { texts, said: index })
      if (!(await type({ ...to, goesOn: index > 0 }, text))) return false
    }
  }
  return true
}

async function type(to: Recipient & Manner, typed: string): Promise<boolean> {
  const text = typed.trim()
  if (!text) return true
  return post(to, { text }, async session => {
    await session.sendPresenceUpdate('composing', to.chatId)
    await delay(Math.min(typed.length * PAUSE_PER_CHARACTER_MS, LONGEST_PAUSE_MS))
  })
}

/** Sends an answer in as many messages as the owner likes, until it is through or a person takes over. */
export function sendSplitMessages({ answer, ...to }: Recipient & Manner & { answer: string }): Promise<boolean> {
  const isCutFine = settings.get(to.instanceId)!.QUEBRAR_MENSAGENS === true
  return sendTexts(to, [...messagesOf(forWhatsApp(answer), isCutFine)])
}
