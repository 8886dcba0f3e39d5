import { delay, inBackground } from '../../timing.ts'
import { isActive, lineOf } from '../chat/index.ts'
import { chat } from '../sending/index.ts'
import type { Arrival } from './arrival.ts'
import { requestToSendAgain } from './texts.ts'

/** The protocol's mark of a message that could not be decrypted. */
const CIPHERTEXT = 2
const PATIENCE_MS = 15_000

/** The ids of the messages of which no readable copy has come yet. */
const unreadable = new Set<string>()

/** Asks for an unreadable message again, unless it comes by itself: first the shop's own phone, then the customer. */
export function askAgain(arrival: Arrival): boolean {
  const { key, message, messageStubType } = arrival.msg
  const isUnreadable = !message && messageStubType === CIPHERTEXT && !key.participant
  if (!isUnreadable) unreadable.delete(key.id!)
  else if (!unreadable.has(key.id!)) {
    unreadable.add(key.id!)
    inBackground('Mensagem ilegível', () => obtain(arrival))
  }
  return isUnreadable
}

async function obtain({ chatId, instanceId, msg }: Arrival): Promise<void> {
  await delay(PATIENCE_MS)
  if (unreadable.has(msg.key.id!)) {
    // The client has asked at once, but does not ask again when the line breaks on the way.
    await lineOf(instanceId).through(session => session.askPhoneFor(msg))
    await delay(PATIENCE_MS)
  }
  // Only a customer who has written something readable today is asked.
  const isMissing = unreadable.delete(msg.key.id!) && isActive({ instanceId, chatId })
  if (isMissing) await chat(instanceId, chatId).say(requestToSendAgain(instanceId))
}
