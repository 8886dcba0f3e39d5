import type { SessionEvents, WaMessage, WaSession } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { getChatId, getHiddenId, isStatusBroadcast } from '../../whatsapp/client/index.ts'
import { IdMap, knownAs, nameChat } from '../chat/index.ts'
import { type Chat, chat } from '../sending/index.ts'
import { isByAssistant, isServedByOther } from './own-accounts.ts'
import { dropQuotedPassword, holdsPassword } from './passwords.ts'

/** Messages that an account received together. */
export interface NewMessages {
  sock: WaSession
  messagesUpsert: SessionEvents['messages.upsert']
  instanceId: string
  /** Since when the account is there to answer, in milliseconds of WhatsApp's time. */
  since: number
}

/** A received message on the way to its chat's turn. What is said in return belongs to the moment of the message. */
export interface Arrival extends Chat {
  msg: WaMessage
  /** The first part of its content; none when it could not be decrypted. */
  messageType?: string
  /** Somebody has typed a password in it, or made one of it by correcting it. */
  isPassword: boolean
  /** Who has written what comes from the shop: an assistant, the phone by itself, or a person. */
  author?: 'assistant' | 'phone' | 'person'
  /** A person of the shop was to answer it, and has not. */
  wasForPerson?: boolean
}

/** By chat, the ids of the messages that have an answer or are to get one; each list lasts for a day. */
export const alreadyAnswered = new IdMap<string[]>(Infinity)

const UNATTENDED = ['@g.us', '@newsletter']

/** Gives nothing for groups, channels and status posts, nor for what another account of the owner sees to. */
export async function arrivalOf(msg: WaMessage, { sock, instanceId }: NewMessages): Promise<Arrival | undefined> {
  if (isByAssistant(msg) || isServedByOther(instanceId)) return undefined
  const address = await getChatId(msg, sock)
  const chatId = address && knownAs(address)
  if (!chatId || isStatusBroadcast(msg) || UNATTENDED.some(server => chatId.endsWith(server))) return undefined
  const hiddenId = getHiddenId(msg)
  if (hiddenId) nameChat({ instanceId, chatId }, hiddenId)
  dropQuotedPassword(msg)
  const [messageType] = Object.keys(msg.message ?? {})
  const author = msg.key.fromMe ? 'Mensagem do dono para' : 'Mensagem de'
  const isPassword = holdsPassword({ instanceId, chatId }, msg)
  const shown = isPassword ? '' : `\n${inOneLine(msg)}`
  console.log(`📩 [${instanceId}] ${author} ${chatId}: ${messageType ?? 'sem conteúdo'}${shown}`)
  return { ...chat(instanceId, chatId, writtenAt(msg, sock)), msg, messageType, isPassword }
}

/**
 * When a message was written, by this computer's clock, which may be wrong: what WhatsApp's clock says counts as its
 * age. Messages know only their second, and stand for its end.
 */
function writtenAt({ messageTimestamp }: WaMessage, session: WaSession): number {
  const age = session.now() - (Number(messageTimestamp) + 1) * 1000
  return now() - Math.max(age || 0, 0)
}

/** Keys, checksums and previews. */
const inBytes = /.(key|secret|thumbnail|sha256|sidecar|waveform|hash)$/i

const MOST_LETTERS = 1000

/** A message as the log shows it. */
const inOneLine = (msg: WaMessage): string =>
  JSON.stringify(msg, (name, value) => {
    if (inBytes.test(name)) return undefined
    if (typeof value === 'string' && value.length > MOST_LETTERS) return `${value.slice(0, MOST_LETTERS)}…`
    return typeof value === 'bigint' ? String(value) : value
  })

/** What was typed, in lower case; empty for everything but a text. */
export function lowerCaseText({ message }: WaMessage): string {
  const content = message?.ephemeralMessage?.message ?? message
  return (content?.conversation || content?.extendedTextMessage?.text || '').toLowerCase()
}
