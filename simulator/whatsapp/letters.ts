import { type BinaryNode, encodeWAMessage, proto, unpadRandomMax16, type WAMessageContent } from 'baileys'
import type { Account } from './accounts.ts'
import type { Conversation, Post } from './conversations.ts'
import { childrenOf, node } from './nodes.ts'

/** Pads a content as the client does; nothing more hides it, since this world has no secrets. */
export const sealed = (content: WAMessageContent): BinaryNode =>
  node('enc', { v: 2, type: 'msg' }, encodeWAMessage(content))

/** What one device tells another; to devices of its own account the client names the receiver around it. */
export function unsealed({ content }: BinaryNode): WAMessageContent {
  const message = proto.Message.decode(unpadRandomMax16(content as Uint8Array))
  return message.deviceSentMessage?.message ?? message
}

const unreadable: Record<NonNullable<Post['form']>, BinaryNode[]> = {
  scrambled: [node('enc', { v: 2, type: 'msg' }, Buffer.alloc(0))],
  once: [node('unavailable', { type: 'view_once' })],
  absent: [],
}

/** A post as it travels to a linked device of one of the conversation's members. */
export function letterFor(reader: Account, where: Conversation, post: Post, seconds: number): BinaryNode {
  const { author, message, content, form } = post
  const envelope = { id: message.id, t: seconds, notify: author.name || undefined, ...namesFor(reader, where, author) }
  return node('message', envelope, form ? unreadable[form] : [sealed(content!)])
}

function namesFor(reader: Account, where: Conversation, author: Account): BinaryNode['attrs'] {
  if (where.address) {
    const { address, ...otherNames } = namesOf(author, 'participant')
    return { from: where.address, participant: address, ...otherNames }
  }
  if (author !== reader) {
    const { address, ...otherNames } = namesOf(author, 'sender')
    return { from: address, ...otherNames }
  }
  const partner = where.members.find(member => member !== reader) ?? reader
  const { address, ...otherNames } = namesOf(partner, 'peer_recipient')
  return { from: partner.addressing === 'phone' ? reader.jid : reader.lid, recipient: address, ...otherNames }
}

type Role = 'sender' | 'participant' | 'peer_recipient'

function namesOf({ addressing, jid, lid }: Account, role: Role): BinaryNode['attrs'] & { address: string } {
  if (addressing === 'phone') return { address: jid, addressing_mode: 'pn', [`${role}_lid`]: lid }
  if (addressing === 'hidden') return { address: lid, addressing_mode: 'lid' }
  return { address: lid, addressing_mode: 'lid', [`${role}_pn`]: jid }
}

/** What the application's letter holds for a receiver; nothing when the client did not know of any device of his. */
export function contentFor(isReceiver: (address: string) => boolean, letter: BinaryNode): WAMessageContent | undefined {
  const [participants] = childrenOf(letter)
  const copies = participants?.tag === 'participants' ? childrenOf(participants) : []
  const copy = copies.find(({ attrs }) => isReceiver(attrs.jid!))
  return copy && unsealed(childrenOf(copy)[0]!)
}
