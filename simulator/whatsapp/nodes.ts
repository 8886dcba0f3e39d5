import {
  type BinaryNode,
  encodeWAMessage,
  proto,
  S_WHATSAPP_NET,
  unpadRandomMax16,
  type WAMessageContent,
} from 'baileys'

type Attributes = Record<string, string | number | undefined>

/** A piece of the protocol. */
export function node(tag: string, attributes: Attributes = {}, content?: BinaryNode['content']): BinaryNode {
  const given = Object.entries(attributes).filter(([, value]) => value !== undefined)
  return { tag, attrs: Object.fromEntries(given.map(([name, value]) => [name, String(value)])), content }
}

export const childrenOf = ({ content }: BinaryNode): BinaryNode[] => (Array.isArray(content) ? content : [])

/** What one device says to another, which WhatsApp passes on unread. */
export const sealed = (content: WAMessageContent): BinaryNode =>
  node('enc', { v: 2, type: 'msg' }, encodeWAMessage(content))

export const unsealed = ({ content }: BinaryNode): WAMessageContent =>
  proto.Message.decode(unpadRandomMax16(content as Uint8Array))

export { S_WHATSAPP_NET as WHATSAPP }
