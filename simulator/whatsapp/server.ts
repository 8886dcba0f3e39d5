import type { BinaryNode, proto } from 'baileys'
import { createDirectory } from './accounts.ts'
import { createCompanionship } from './companions.ts'
import { createConversations, STATUSES } from './conversations.ts'
import { confirm, type Device, deliverMissed } from './devices.ts'
import { createGate } from './gate.ts'
import type { Line, Listener } from './lines.ts'
import { createMail } from './mail.ts'
import { createMediaServer } from './media.ts'
import { childrenOf, node } from './nodes.ts'
import { createAnswers } from './questions.ts'
import { createRules } from './rules.ts'
import type { Limits } from './types.ts'

const DAY_S = 24 * 3600

export type Server = ReturnType<typeof createServer>

/** What lies between the phones and the application. */
export function createServer(limits: Limits) {
  let computerIsAheadMs = 0
  const now = () => Date.now() - computerIsAheadMs
  const seconds = () => Math.floor(now() / 1000)
  const media = createMediaServer()
  const directory = createDirectory()
  const conversations = createConversations(directory)
  const gate = createGate(directory.account, now)
  const rules = createRules(limits, now)
  const mail = createMail({ directory, conversations, media, rules, seconds })
  const companions = createCompanionship(conversations, seconds)
  const answerTo = createAnswers({ directory, rules, unlink: gate.unlink })
  /** The newest line of each instance. */
  const lines = new Map<string, Line>()
  /** The ids of the messages that the application has read. */
  const read = new Set<string>()

  const reactions: Record<string, (device: Device, said: BinaryNode) => void> = {
    iq(device, said) {
      if (said.attrs.type === 'result') return
      device.line!.says(answerTo(said, device))
      if (childrenOf(said)[0]?.tag === 'active') device.line!.says(node('ib', {}, [node('offline_preview')]))
    },

    ib(device, said) {
      const [request] = childrenOf(said)
      if (request?.tag !== 'offline_batch' || !device.missed || device.isDeaf) return
      deliverMissed(device, Number(request.attrs.count))
      if (device.missed) return
      device.line!.says(node('ib', {}, [node('offline', { count: device.unconfirmed.length })]))
      if (!device.knowsChats) companions.introduce(device)
      device.knowsChats = true
    },

    message(device, said) {
      if (said.attrs.category === 'peer') companions.answer(device, said)
      else mail.take(device, said)
    },

    receipt(device, said) {
      const { id = '', type } = said.attrs
      const others = childrenOf(said)
        .flatMap(childrenOf)
        .map(({ attrs }) => attrs.id!)
      if (type === 'read') for (const one of [id, ...others]) read.add(one)
      else if (type === 'retry') mail.repeat(device, id)
      else confirm(device, 'message', id)
    },

    ack(device, { attrs: { class: tag, id, error } }) {
      const { attrs } = confirm(device, tag!, id!) ?? {}
      // WhatsApp holds back everything that waits behind such a post.
      if (error && attrs?.from === STATUSES && Number(attrs.t) > seconds() - DAY_S) device.isDeaf = true
    },

    presence(device, { attrs: { type } }) {
      if (type) device.isOnline = type === 'available'
    },

    chatstate({ account }, said) {
      const partner = directory.at(said.attrs.to!)
      const [state] = childrenOf(said)
      const kind = state?.attrs.media === 'audio' ? 'recording' : state!.tag
      if (partner) conversations.between(account, partner).activity.push({ by: account, kind, at: new Date() })
    },
  }

  return {
    media,
    directory,
    conversations,
    mail,
    gate,
    lines,
    read,
    /** False while there is no internet. */
    isReachable: true,
    /** The HTTP status with which something else answers in WhatsApp's place. */
    statusInstead: undefined as number | undefined,
    /** How long the application takes to decipher a message. */
    decipheringMs: 0,

    computerIsAhead(milliseconds: number): void {
      computerIsAheadMs = milliseconds
    },

    /** Somebody calls: a linked device that is let in, or a client that wants to become one. */
    answer(line: Line, client: proto.ClientPayload): Listener {
      lines.set(line.instanceId, line)
      const device = gate.enter(line, client)
      if (!device) return gate.waitFor(line)
      return {
        hears(said) {
          if (device.line === line) reactions[said.tag]?.(device, said)
        },
        closes() {
          if (device.line === line) Object.assign(device, { line: undefined, isOnline: false })
        },
      }
    },
  }
}
