import type { AiEngine } from '../../../shared/settings.ts'
import type { SessionEvents, WaMessage, WaSession } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { getChatId, isStatusBroadcast } from '../client/index.ts'

/** Messages that an instance received together. */
export interface NewMessages {
  sock: WaSession
  messagesUpsert: SessionEvents['messages.upsert']
  instanceId: string
}

/** A received message on the way to its chat's turn. */
export interface Arrival {
  instanceId: string
  chatId: string
  sock: WaSession
  /** The engine that was selected when the message came in. */
  AI_SELECTED: AiEngine
  msg: WaMessage
  /** The messages that came in together with it. */
  historico: WaMessage[]
  /** The first part of its content; none when it could not be decrypted. */
  messageType?: string
}

const UNATTENDED = ['@g.us', '@newsletter']

/** Gives nothing for groups, channels and status posts. */
export async function arrivalOf(msg: WaMessage, event: NewMessages): Promise<Arrival | undefined> {
  const { sock, instanceId, messagesUpsert } = event
  const chatId = await getChatId(msg, sock)
  if (!chatId || isStatusBroadcast(msg) || UNATTENDED.some(server => chatId.endsWith(server))) return undefined
  const { AI_SELECTED } = settings.get(instanceId)!
  const [messageType] = Object.keys(msg.message ?? {})
  const author = msg.key.fromMe ? 'Mensagem do dono para' : 'Mensagem de'
  console.log(`📩 [${instanceId}] ${author} ${chatId}: ${messageType ?? 'sem conteúdo'}`)
  console.log(`📩 ${inOneLine(msg)}`)
  return { instanceId, chatId, sock, AI_SELECTED, msg, historico: messagesUpsert.messages, messageType }
}

/** Keys, checksums and previews. */
const inBytes = /.(key|secret|thumbnail|sha256|sidecar|waveform|hash)$/i

/** A message as the log shows it. */
const inOneLine = (msg: WaMessage): string =>
  JSON.stringify(msg, (name, value) => {
    if (inBytes.test(name)) return undefined
    return typeof value === 'bigint' ? String(value) : value
  })

/** What was typed, in lower case; empty for everything but a text. */
export function typedText({ message }: WaMessage): string {
  const content = message?.ephemeralMessage?.message ?? message
  return (content?.conversation || content?.extendedTextMessage?.text || '').toLowerCase()
}
