import type { AiEngine } from '../../../shared/settings.ts'
import type { ChatAddress } from '../chat/index.ts'

/**
 * A model service. What only some can do is optional: whoever needs it looks whether the engine has it. A text that an
 * engine gives is always the model's; whatever goes wrong is raised.
 */
export interface Engine {
  /** The value of `AI_SELECTED` that chooses it. */
  name: AiEngine
  /** Answers a customer within the chat's conversation; nothing where a service chooses to say nothing. */
  reply(message: ChatMessage): Promise<string | undefined>
  /** Makes the chat's conversation ready. */
  openSession?(instanceId: string, chatId: string): Promise<void>
  /** Forgets every conversation of the account. */
  clearSessions?(instanceId: string): void

  /** Answers the words of a voice note within the same conversation. */
  replyToVoice?(message: ChatMessage): Promise<string | undefined>
  /** Speaks a text; gives the path of the sound file, which the caller deletes. */
  speak?(speech: Speech): Promise<string>
  /** The words of a voice note. */
  transcribe?(recording: Recording): Promise<string>

  image?: ImageReader
  /** What a picture shows, for the owner who trains the assistant with it. */
  describeImage?(picture: { content: Buffer; instanceId: string }): Promise<string>
  /** Answers a customer's file. */
  readPdf?(file: ReceivedFile): Promise<string>
  readVideo?(file: ReceivedFile): Promise<string>
  /** Takes into the chat's conversation what was said there without this engine. */
  rememberExchange?(exchange: Exchange): void
  /** Draws a picture. */
  drawImage?(order: { prompt: string; instanceId: string }): Promise<Buffer>

  /** Answers one question outside every conversation. */
  ask?(question: Question): Promise<string>
}

export interface ImageReader {
  read(file: ReceivedFile): Promise<string>
  /** What `read` gives: words for the chat's own turn, or the customer's answer, to be sent at once. */
  gives: 'description' | 'answer'
  /** The answer goes out in one piece, spoken where the owner wants voice. */
  answersWhole?: boolean
}

export interface ChatMessage extends ChatAddress {
  currentMessage: string
  chatName?: string | null
}

export interface Speech {
  text: string
  /** The message that is answered. */
  messageId?: string | null
  instanceId: string
}

export interface Recording {
  bufferAudio: Buffer
  instanceId: string
}

export interface ReceivedFile extends ChatAddress {
  content: Buffer
  fileName?: string
  /** What the customer wrote with it. */
  caption: string
}

/** What stays of an answered file, which would be charged again with every later message, or of the shop's own words. */
export interface Exchange extends ChatAddress {
  /** What the customer wrote, and what stands for his file, or for his silence. */
  said: string
  answer: string
}

export interface Question {
  text: string
  instanceId: string
  /** What the question is about, where an engine's request names somebody who asks. */
  label?: string
  /** For an engine that takes them: what the model is told when the owner has given it no instructions. */
  instructions?: string
  /** In place of the one that answers the chats. */
  model?: string
  /** In place of the owner's. */
  temperature?: number
  /** Leaves the owner's instructions and temperature out of it. */
  neutral?: boolean
  /** Whether only the whole text is of use: no limit counts, no instructions of the owner's, and a cut answer fails. */
  isWhole?: boolean
}
