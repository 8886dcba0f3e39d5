import { randomInt } from 'node:crypto'
import {
  extractMessageContent,
  isJidGroup,
  isLidUser,
  jidDecode,
  type WAMessage,
  type WAMessageContent,
  type WAMessageKey,
} from 'baileys'
import { type Account, createDirectory, type Delivery, type Device, newDevice } from './accounts.ts'
import { shown } from './content.ts'
import { createMediaServer, mediaIn } from './media.ts'
import type { Session } from './session.ts'
import { type Conversation, stanzaFor } from './stanzas.ts'
import type { Message } from './types.ts'

interface Post {
  id: string
  author: Account
  /** The linked device that it was written on; absent for the phone. */
  device?: Device
  /** Absent when the linked devices cannot decrypt it. */
  content?: WAMessageContent
}

const STATUSES = 'status@broadcast'

export type Server = ReturnType<typeof createServer>

/** What lies between the phones and the application: accounts, their devices, and what they say to each other. */
export function createServer() {
  const media = createMediaServer()
  const directory = createDirectory()
  const conversations = new Map<string, Conversation>()
  const read = new Set<string>()
  const unlinked = new Set<string>()

  function conversation(name: string, members: Account[], address?: string): Conversation {
    const found = conversations.get(name) ?? { address, members, posts: [], activity: [] }
    conversations.set(name, found)
    return found
  }

  let computerIsAheadMs = 0
  const now = () => Date.now() - computerIsAheadMs

  const between = (one: Account, other: Account): Conversation =>
    conversation([one.jid, other.jid].sort().join(), one === other ? [one] : [one, other])

  const groupAt = (address: string): Conversation => {
    const group = conversations.get(address)
    if (!group) throw new Error(`There is no group ${address}`)
    return group
  }

  /** What everybody who knows the author gets to see; the shops, here. */
  const statuses = (): Conversation => {
    const found = conversation(STATUSES, [], STATUSES)
    found.members = directory.all().filter(({ isShop }) => isShop)
    return found
  }

  /** What an account means with an address; there is no conversation with a number without an account. */
  function conversationAt(author: Account, address: string): Conversation | undefined {
    if (isJidGroup(address) || address === STATUSES) return conversations.get(address)
    const partner = directory.at(address)
    return partner && between(author, partner)
  }

  async function post(where: Conversation, { id, author, device, content }: Post): Promise<Message> {
    const inner = extractMessageContent(content)
    const message: Message = {
      id,
      at: new Date(),
      from: device ? 'app' : author.isShop ? 'owner' : 'customer',
      ...shown(inner),
      file: inner && mediaIn(inner) && (await media.fileOf(inner)),
    }
    where.posts.push({ author, message })
    const readers = where.members.flatMap(member => [...member.devices.values()]).filter(reader => reader !== device)
    for (const reader of readers)
      deliver(reader, { stanza: stanzaFor(reader.account, where, author, id, now()), content })
    return message
  }

  function deliver(device: Device, { stanza, content }: Delivery): void {
    if (device.session?.status === 'open') device.session.receives(stanza, content)
    else device.missed.push({ stanza: { ...stanza, offline: '1' }, content })
  }

  return {
    media,
    directory,
    between,
    groupAt,
    openGroup: (address: string, members: Account[]) => conversation(address, members, address),
    statuses,
    post,
    read,
    /** False while there is no internet. */
    isReachable: true,

    /** WhatsApp's time. */
    now,
    computerIsAhead(milliseconds: number): void {
      computerIsAheadMs = milliseconds
    },

    /** A phone has scanned the session's code. */
    link(account: Account, session: Session): void {
      const device = newDevice(account, randomInt(1, 10_000))
      account.devices.set(device.id, device)
      account.isShop = true
      session.pairs(device)
    },

    /** The device with this address; none when it was unlinked. One linked in an earlier world is welcome. */
    deviceAt(address: string): Device | undefined {
      if (unlinked.has(address)) return undefined
      const { user = '', device: id = 0 } = jidDecode(address) ?? {}
      const account = directory.account(user)
      const device = account.devices.get(id) ?? newDevice(account, id)
      account.devices.set(id, device)
      account.isShop = true
      return device
    },

    /** A device has one session; a newer one replaces it. */
    logIn(device: Device, session: Session): void {
      device.session?.ends('Stream Errored (conflict)', 440)
      device.session = session
    },

    deliverMissed(device: Device): void {
      for (const delivery of device.missed.splice(0)) deliver(device, delivery)
    },

    unlink({ account, id, session }: Device): void {
      account.devices.delete(id)
      unlinked.add(account.jid.replace('@', `:${id}@`))
      session?.ends('Stream Errored (conflict)', 401)
    },

    /** Takes a message that the application sends; false when nobody can be reached at that address. */
    async relay(device: Device, address: string, { key, message }: WAMessage): Promise<boolean> {
      const where = conversationAt(device.account, address)
      if (where) await post(where, { id: key.id!, author: device.account, device, content: message! })
      return Boolean(where)
    },

    show({ account }: Device, address: string, kind: string): void {
      conversationAt(account, address)?.activity.push({ by: account, kind, at: new Date() })
    },

    markRead(keys: WAMessageKey[]): void {
      for (const { id } of keys) if (id) read.add(id)
    },

    lookUp: (numbers: string[]) =>
      numbers
        .filter(number => !isLidUser(number))
        .map(number => directory.find(number.replace(/^\+|[:@].*$/g, '')))
        .flatMap(account => (account ? [{ jid: account.jid, exists: true }] : [])),
  }
}
