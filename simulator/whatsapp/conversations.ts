import type { WAMessageContent } from 'baileys'
import type { Account, Directory } from './accounts.ts'
import type { Device } from './devices.ts'
import type { Message } from './types.ts'

/** A private chat, a group, or the status posts. */
export interface Conversation {
  /** The address that a conversation of many has of its own. */
  address?: string
  members: Account[]
  posts: Post[]
  activity: { by: Account; kind: string; at: Date }[]
}

export interface Post {
  author: Account
  message: Message
  /** Absent when the author's phone cannot send it once more either. */
  content?: WAMessageContent
  /** How it comes to the linked devices, if not as usual. */
  form?: 'scrambled' | 'once' | 'absent'
  /** What the application sent it with, and to which address; absent for what was written on a phone. */
  device?: Device
  address?: string
}

export const STATUSES = 'status@broadcast'

export type Conversations = ReturnType<typeof createConversations>

export function createConversations(directory: Directory) {
  const conversations = new Map<string, Conversation>()

  function open(name: string, members: Account[], address?: string): Conversation {
    const found = conversations.get(name) ?? { address, members, posts: [], activity: [] }
    conversations.set(name, found)
    return found
  }

  const of = (account: Account): Conversation[] =>
    [...conversations.values()].filter(({ members }) => members.includes(account))

  return {
    between: (one: Account, other: Account): Conversation =>
      open([one.jid, other.jid].sort().join(), one === other ? [one] : [one, other]),

    openGroup: (address: string, members: Account[]) => open(address, members, address),

    groupAt(address: string): Conversation {
      const group = conversations.get(address)
      if (!group) throw new Error(`There is no group ${address}`)
      return group
    },

    /** What everybody who knows the author gets to see; the shops, here. */
    statuses(): Conversation {
      const found = open(STATUSES, [], STATUSES)
      found.members = directory.all().filter(({ isShop }) => isShop)
      return found
    },

    of,

    /** A message of the account's chats, and where it stands. */
    find(account: Account, id: string): { where: Conversation; post: Post } | undefined {
      for (const where of of(account)) {
        const post = where.posts.find(({ message }) => message.id === id)
        if (post) return { where, post }
      }
      return undefined
    },
  }
}
