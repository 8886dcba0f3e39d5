import { sendMessage } from '../../bot/sending/index.ts'
import { after, inBackground } from '../../timing.ts'
import type { Arrival } from './arrival.ts'
import { sendAgain } from './texts.ts'
import { messagesIdsAlreadyAnswered } from './turns.ts'

/** The protocol's mark of a message that could not be decrypted. */
const CIPHERTEXT = 2
const PATIENCE_MS = 30_000

/** Asks a customer to repeat what arrived unreadable, unless it can be read and answered soon after. */
export function askAgain(arrival: Arrival): boolean {
  if (isUnreadable(arrival)) after(PATIENCE_MS, () => apologize(arrival))
  return false
}

const isUnreadable = ({ messageType, msg: { key, messageStubType } }: Arrival): boolean =>
  !messageType && messageStubType === CIPHERTEXT && !key.participant && Boolean(key.id)

/** Only a customer who has been answered today is told. */
function apologize({ chatId, msg, sock, instanceId }: Arrival): void {
  const answered = messagesIdsAlreadyAnswered.get(chatId)
  if (!answered || answered.includes(msg.key.id!)) return
  inBackground('Pedido de reenvio não enviado', () =>
    sendMessage({ chatId, sock, messageToSend: sendAgain, instanceId }),
  )
}
