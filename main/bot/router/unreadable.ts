import { delay, inBackground } from '../../timing.ts'
import { type Arrival, alreadyAnswered } from './arrival.ts'
import { requestToSendAgain } from './texts.ts'

/** The protocol's mark of a message that could not be decrypted. */
const CIPHERTEXT = 2
const PATIENCE_MS = 15_000

/** The ids of what still waits for a copy that can be read. */
const unreadable = new Set<string>()

/** Asks for what arrived unreadable again, unless it comes by itself: first the shop's own phone, then the customer. */
export function askAgain(arrival: Arrival): boolean {
  const id = arrival.msg.key.id!
  if (!isUnreadable(arrival)) unreadable.delete(id)
  else if (!unreadable.has(id)) {
    unreadable.add(id)
    inBackground('Mensagem ilegível', () => obtain(arrival))
  }
  return false
}

const isUnreadable = ({ messageType, msg: { key, messageStubType } }: Arrival): boolean =>
  !messageType && messageStubType === CIPHERTEXT && !key.fromMe && !key.participant && Boolean(key.id)

async function obtain(arrival: Arrival): Promise<void> {
  const { chatId, instanceId, line, msg } = arrival
  const id = msg.key.id!
  await delay(PATIENCE_MS)
  if (unreadable.has(id)) {
    // The client has done so at once, and never again where the line broke on the way.
    await line.through(session => session.askPhoneFor(msg))
    await delay(PATIENCE_MS)
  }
  // Only a customer who has written something readable today is told.
  if (unreadable.delete(id) && alreadyAnswered.has(chatId)) await arrival.say(requestToSendAgain(instanceId))
}
