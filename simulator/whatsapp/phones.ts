import { randomBytes } from 'node:crypto'
import type { Account } from './accounts.ts'
import { writtenOnPhone } from './content.ts'
import type { Server } from './server.ts'
import type { Conversation } from './stanzas.ts'
import type { Chat, Group, Message, Phone, Sendable } from './types.ts'

/** What a phone needs of the world around it. */
export interface Surroundings {
  server: Server
  /** Waits until the application has done with what just happened. */
  rests(): Promise<void>
  /** The account that people write to when they don't say to whom. */
  shop(): Account
  scans(account: Account, qr: string): void
  unlinks(account: Account, instanceId: string): void
}

/** Puts the phone into the hands of the account's owner: the two are one record. */
export function asPhone(account: Account, around: Surroundings): Account & Phone {
  const { server, rests } = around

  function conversationWith(partner: Phone | Group | string): Conversation {
    if (typeof partner === 'string') return server.between(account, server.directory.account(partner))
    if ('subject' in partner) return server.groupAt(partner.id)
    return server.between(account, server.directory.account(partner.number))
  }

  const hands = {
    to: (partner: Phone | Group | string) => createChat(account, () => conversationWith(partner), around),
    async scans(qr: string) {
      around.scans(account, qr)
      await rests()
    },
    async unlinks(instanceId: string) {
      around.unlinks(account, instanceId)
      await rests()
    },
    posts: (text: string) => createChat(account, server.statuses, around).sends({ text }),
  }
  const shopChat = createChat(account, () => server.between(account, around.shop()), around)
  return Object.defineProperties(account, {
    ...Object.getOwnPropertyDescriptors(shopChat),
    ...Object.getOwnPropertyDescriptors(hands),
  }) as Account & Phone
}

function createChat(me: Account, conversation: () => Conversation, { server, rests }: Surroundings): Chat {
  async function post(content?: Parameters<Server['post']>[1]['content'], id = newId()): Promise<Message> {
    if (!me.hasAccount) throw new Error(`${me.number} has no WhatsApp`)
    const message = await server.post(conversation(), { id, author: me, content })
    await rests()
    return message
  }
  const sends = async (content: Sendable, id?: string) =>
    post(await writtenOnPhone(content, server.media.upload, me.disappearing), id)
  const inbox = () => conversation().posts.flatMap(({ author, message }) => (author === me ? [] : [message]))

  return {
    async writes(...texts) {
      const messages: Message[] = []
      for (const text of texts) messages.push(await sends({ text }))
      return messages
    },
    sends,
    scrambles: () => post(),
    get inbox() {
      return inbox()
    },
    get received() {
      return inbox().flatMap(({ text }) => text ?? [])
    },
    get history() {
      return conversation().posts.map(({ message }) => message)
    },
    get reads() {
      const mine = conversation().posts.filter(({ author }) => author === me)
      return mine.map(({ message }) => message.id).filter(id => server.read.has(id))
    },
    get typing() {
      return conversation().activity.flatMap(({ by, kind, at }) => (by === me ? [] : [{ kind, at }]))
    },
  }
}

const newId = () => randomBytes(16).toString('hex').toUpperCase()
