import type { WAMessageContent } from 'baileys'
import type { Account } from './accounts.ts'
import { writtenOnPhone } from './content.ts'
import type { Conversation, Post } from './conversations.ts'
import { newId } from './nodes.ts'
import type { Server } from './server.ts'
import type { Chat, Group, Message, Phone, Sendable } from './types.ts'

/** What a phone needs of the world around it. */
export interface Surroundings {
  server: Server
  /** Waits until the application has done with what just happened. */
  rests(): Promise<void>
  /** The account that people write to when they don't say to whom. */
  shop(): Account
  unlinks(account: Account, instanceId: string): void
}

/** Puts the phone into the hands of the account's owner: the two are one record. */
export function asPhone(account: Account, around: Surroundings): Account & Phone {
  const { server, rests } = around
  const { conversations, mail } = server

  function conversationWith(partner: Phone | Group | string): Conversation {
    if (typeof partner === 'string') return conversations.between(account, server.directory.account(partner))
    if ('subject' in partner) return conversations.groupAt(partner.id)
    return conversations.between(account, server.directory.account(partner.number))
  }

  const hands = {
    get rings() {
      return ![...account.devices.values()].some(({ isOnline }) => isOnline)
    },
    to: (partner: Phone | Group | string) => createChat(account, () => conversationWith(partner), around),
    async scans(qr: string) {
      if (!account.hasAccount) throw new Error(`${account.number} has no WhatsApp`)
      server.gate.scan(account, qr)
      await rests()
    },
    async unlinks(instanceId: string) {
      around.unlinks(account, instanceId)
      await rests()
    },
    posts(text?: string) {
      const chat = createChat(account, conversations.statuses, around)
      return text === undefined ? chat.scrambles() : chat.sends({ text })
    },
    cannotRead(messages = 1) {
      account.unreadable = messages
    },
    async asksAgain() {
      const posts = conversations.of(account).flatMap(({ posts }) => posts)
      for (const post of posts) if (post.author !== account && post.message.kind === 'waiting') mail.ask(account, post)
      await rests()
    },
  }
  const shopChat = createChat(account, () => conversations.between(account, around.shop()), around)
  return Object.defineProperties(account, {
    ...Object.getOwnPropertyDescriptors(shopChat),
    ...Object.getOwnPropertyDescriptors(hands),
  }) as Account & Phone
}

function createChat(me: Account, conversation: () => Conversation, { server, rests }: Surroundings): Chat {
  const write = (content: Sendable, quotation?: Parameters<typeof writtenOnPhone>[3]) =>
    writtenOnPhone(content, server.media.upload, me.disappearing, quotation)

  async function post(content?: WAMessageContent, form?: Post['form'], id = newId()): Promise<Message> {
    if (!me.hasAccount) throw new Error(`${me.number} has no WhatsApp`)
    const from = me.isShop ? 'owner' : 'customer'
    const message: Message = { id, at: new Date(), from, kind: 'other' }
    await server.mail.send(conversation(), { author: me, message, content, form })
    await rests()
    return message
  }

  const sends = async (content: Sendable, id?: string) => post(await write(content), undefined, id)
  const arrived = () => conversation().posts.filter(({ author }) => author !== me)
  const inbox = () => arrived().map(({ message }) => message)

  return {
    async writes(...texts) {
      const messages: Message[] = []
      for (const text of texts) messages.push(await sends({ text }))
      return messages
    },
    sends,
    async answers({ id }, answer) {
      const quotedMessage = conversation().posts.find(({ message }) => message.id === id)?.content
      const content = typeof answer === 'string' ? { text: answer } : answer
      return Object.assign(await post(await write(content, { stanzaId: id, quotedMessage })), { quotes: id })
    },
    scrambles: async content => post(content && (await write(content)), 'scrambled'),
    sendsOnce: async content => post(await write(content), 'once'),
    writesFromAd: async text => post(await write({ text }), 'absent'),
    async calls() {
      server.mail.call(conversation(), me)
      await rests()
    },
    async looks() {
      for (const post of arrived()) if (post.device) server.mail.report(post, 'read')
      await rests()
    },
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
