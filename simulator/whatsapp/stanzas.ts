import type { BinaryNode } from 'baileys'
import type { Account } from './accounts.ts'
import type { Message } from './types.ts'

/** A private chat, a group, or the status posts. */
export interface Conversation {
  /** The address that a conversation of many has of its own. */
  address?: string
  members: Account[]
  posts: { author: Account; message: Message }[]
  activity: { by: Account; kind: string; at: Date }[]
}

type Stanza = BinaryNode['attrs']
type Role = 'sender' | 'participant' | 'peer_recipient'

/** The envelope in which a message reaches a linked device of one of the conversation's members. */
export function stanzaFor(
  reader: Account,
  where: Conversation,
  author: Account,
  id: string,
  milliseconds: number,
): Stanza {
  const envelope = { id, t: String(Math.floor(milliseconds / 1000)), notify: author.name }
  if (where.address) {
    const { address, ...otherNames } = namesOf(author, 'participant')
    return { ...envelope, from: where.address, participant: address, ...otherNames }
  }
  if (author !== reader) {
    const { address, ...otherNames } = namesOf(author, 'sender')
    return { ...envelope, from: address, ...otherNames }
  }
  const partner = where.members.find(member => member !== reader) ?? reader
  const { address, ...otherNames } = namesOf(partner, 'peer_recipient')
  return {
    ...envelope,
    from: partner.addressing === 'phone' ? reader.jid : reader.lid,
    recipient: address,
    ...otherNames,
  }
}

function namesOf({ addressing, jid, lid }: Account, role: Role): Stanza & { address: string } {
  if (addressing === 'phone') return { address: jid, addressing_mode: 'pn', [`${role}_lid`]: lid }
  if (addressing === 'hidden') return { address: lid, addressing_mode: 'lid' }
  return { address: lid, addressing_mode: 'lid', [`${role}_pn`]: jid }
}
