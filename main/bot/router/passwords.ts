import type { WaMessage } from '../../../shared/whatsapp.ts'
import type { ChatAddress } from '../chat/index.ts'
import { isPassword } from '../dialogue/index.ts'
import { partOf, quotationIn, typedIn } from '../media/index.ts'
import { LatestIds } from '../sending/index.ts'

/** The messages in which somebody has typed a password. */
const passwords = new LatestIds()

/** Whether a message holds a password, or what somebody has made of one by correcting it later. */
export function holdsPassword(chat: ChatAddress, msg: WaMessage): boolean {
  const corrected = partOf(msg, 'protocolMessage')?.key?.id
  const isOne = isPassword(chat, typedIn(msg)) || (corrected != null && passwords.has(corrected))
  if (isOne) passwords.add(msg.key.id!)
  return isOne
}

/** Who quotes his password, such as to ask whether it will do, repeats it to nobody. */
export function dropQuotedPassword(msg: WaMessage): void {
  const quotation = quotationIn(msg)
  if (quotation?.stanzaId && passwords.has(quotation.stanzaId)) quotation.quotedMessage = undefined
}
