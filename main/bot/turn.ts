import type { AiEngine } from '../../shared/settings.ts'
import type { WaMessage } from '../../shared/whatsapp.ts'
import type { Chat } from './sending/index.ts'

type MessageCategory = 'text' | 'image' | 'audio' | 'video' | 'document'

/** What a received message says. */
export interface MessageTypeResult {
  category: MessageCategory
  /** What is left for the chat's turn: its text, the words of a voice note, or the description of a picture. */
  textContent: string
  /** What the customer is told at once: the answer that reading a file has given, or that it could not be read. */
  responseAI?: string | null
  /** What such a file says, for the questions that follow. */
  fileText?: string
}

/** What waits for a chat's turn: a message's text, or a voice note with its words. */
export type BufferedMessage = string | MessageTypeResult

/** A chat's turn: everything that the customer wrote since the last one, answered together. */
export interface Turn extends Chat {
  chatName?: string | null
  AI_SELECTED: AiEngine
  /** The latest of the customer's messages. */
  msg: WaMessage
  /** All of them, as they arrived. */
  historico: WaMessage[]
  /** What they say. */
  messages: BufferedMessage[]
  /** The customer's own words in one text, as typed: for what is stored or sent on. Pictures alone give none. */
  typedText: string
  /** The same in lower case, for comparisons; of pictures alone, what they show. */
  text: string
  /** All of it in lower case, with what pictures show: for the model that answers. */
  question: string
  /** Frees the chat for its next turn. The pipeline does it when the stages are through; whoever is earlier may. */
  ends(): void
  /** What follows when the stages are through. */
  lastly?(): Promise<void>
}

/** One step of a turn; true when it took the turn, which then ends. */
export type Stage = (turn: Turn) => Promise<boolean>
