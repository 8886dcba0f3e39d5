import type { WaMessage } from '../../../shared/whatsapp.ts'
import { LatestMap } from '../../latest-map.ts'
import { awaited, type ChatAddress } from '../chat/index.ts'
import { partOf, quotationIn, typedIn } from '../media/index.ts'

/** The ids of the messages in which somebody has typed a password. */
const passwords = new LatestMap<string, true>()

/** Recognises the password that a dialogue has asked for, also when it comes again or is corrected. */
export function recognisePassword(chat: ChatAddress, msg: WaMessage): boolean {
  const corrected = partOf(msg, 'protocolMessage')?.key?.id
  const isAskedFor = !msg.key.fromMe && awaited(chat) === 'password' && typedIn(msg) !== ''
  const isOne = isAskedFor || [msg.key.id, corrected].some(id => id != null && passwords.has(id))
  if (isOne) passwords.set(msg.key.id!, true)
  return isOne
}

/** A quotation would repeat a password to whatever reads the message. */
export function dropQuotedPassword(msg: WaMessage): void {
  const quotation = quotationIn(msg)
  if (quotation?.stanzaId && passwords.has(quotation.stanzaId)) quotation.quotedMessage = undefined
}
