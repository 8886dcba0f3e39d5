import { randomBytes } from 'node:crypto'
import { type BinaryNode, S_WHATSAPP_NET } from 'baileys'

export const WHATSAPP = S_WHATSAPP_NET

/** A piece of the protocol. */
export function node(
  tag: string,
  attributes: Record<string, string | number | undefined> = {},
  content?: BinaryNode['content'],
): BinaryNode {
  const given = Object.entries(attributes).filter(([, value]) => value !== undefined)
  return { tag, attrs: Object.fromEntries(given.map(([name, value]) => [name, String(value)])), content }
}

export const childrenOf = ({ content }: BinaryNode): BinaryNode[] => (Array.isArray(content) ? content : [])

export const newId = (): string => randomBytes(16).toString('hex').toUpperCase()
