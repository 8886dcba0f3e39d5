import type { AiEngine } from '../../shared/settings.ts'
import type { WaMessage, WaSession } from '../../shared/whatsapp.ts'
import type { Timer } from '../timing.ts'
import type { Engine } from './llm/index.ts'

export type MessageCategory = 'text' | 'image' | 'audio' | 'video' | 'document'

/** What a received message says. */
export interface MessageTypeResult {
  category: MessageCategory
  /** Its text, the words of a voice note, or the description of a picture or a file. */
  textContent: string
  /** An answer that reading the file has already given. */
  responseAI?: string | null
}

/** What waits for a chat's turn: a message's text, or a voice note with its words. */
export type BufferedMessage = string | MessageTypeResult

/** What the router hands over when a chat's turn has come. */
export interface ChatContext {
  instanceId: string
  chatId: string
  chatName?: string | null
  sock: WaSession
  AI_SELECTED: AiEngine
  /** The message that the turn answers: the latest that arrived while the chat was free. */
  msg: WaMessage
  /** The messages that arrived together with it. */
  historico: WaMessage[]
  /** The instance's chats at work, pending turns and chats of the last 24 hours, as its connection made them. */
  processingStates: Map<string, boolean>
  messageTimeouts: Map<string, Timer>
  activeChatId: Set<string>
}

/** A chat's turn: everything that the customer wrote since the last one, answered together. */
export interface Turn extends ChatContext {
  messages: BufferedMessage[]
  /** All of it in one text, as typed: for what is stored or sent on. */
  typedText: string
  /** The same in lower case: for comparisons and for the model. */
  text: string
  /** How the chat's engine answers. */
  handler: Engine['reply']
  /** Frees the chat for its next turn. The pipeline does it when the stages are through; whoever is earlier may. */
  ends(): void
}

/** One step of a turn; true when it took the turn, which then ends. */
export type Stage = (turn: Turn) => Promise<boolean>
