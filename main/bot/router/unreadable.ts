import { after, inBackground, type Timer } from '../../timing.ts'
import { type Arrival, takenIn } from './arrival.ts'
import { requestToSendAgain } from './texts.ts'

/** The protocol's mark of a message that could not be decrypted. */
const CIPHERTEXT = 2
const PATIENCE_MS = 30_000

/** What still waits for a copy that can be read, by message id. */
const unreadable = new Map<string, Timer>()

/** Asks a customer to repeat what arrived unreadable, unless it comes again in a form that can be read. */
export function askAgain(arrival: Arrival): boolean {
  const id = arrival.msg.key.id!
  unreadable.get(id)?.cancel()
  unreadable.delete(id)
  if (!isUnreadable(arrival)) return false
  const excuse = after(PATIENCE_MS, () => apologize(arrival))
  unreadable.set(id, excuse)
  return false
}

const isUnreadable = ({ messageType, msg: { key, messageStubType } }: Arrival): boolean =>
  !messageType && messageStubType === CIPHERTEXT && !key.fromMe && !key.participant && Boolean(key.id)

/** Only a customer who has written something readable today is told. */
function apologize(arrival: Arrival): void {
  unreadable.delete(arrival.msg.key.id!)
  if (!takenIn.has(arrival.chatId)) return
  inBackground('Pedido de reenvio não enviado', () => arrival.say(requestToSendAgain(arrival.instanceId)))
}
