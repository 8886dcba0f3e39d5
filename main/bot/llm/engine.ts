import type { AiEngine } from '../../../shared/settings.ts'
import type { ChatAddress } from '../chat/index.ts'

/**
 * A model service. Operations that only some have are optional. A text that an engine gives is always the model's;
 * every failure is raised.
 */
export interface Engine {
  /** The value of `AI_SELECTED` that chooses it. */
  name: AiEngine
  /** Answers a customer within the chat's conversation; nothing where a service chooses to say nothing. */
  reply(message: ChatMessage): Promise<string | undefined>
  /** Answers the words of a voice note within the same conversation. */
  replyToVoice?(message: ChatMessage): Promise<string | undefined>
  /** Forgets every conversation of the account. */
  clearSessions?(instanceId: string): void

  /** Answers one question outside every conversation, as a whole: an answer that was cut off is a failure. */
  ask?(question: Question): Promise<string>

  /** The files that it looks at itself when they come with a message, and how many bytes each may have. */
  reads?: Partial<Record<SeenFile['kind'], number>>
  /** Says what a picture shows, outside every conversation. */
  describeImage?(picture: { content: Buffer; instanceId: string }): Promise<string>
  drawImage?(order: { prompt: string; instanceId: string }): Promise<Buffer>

  /** The words of a recording. */
  transcribe?(recording: Recording): Promise<string>
  /** Speaks a text; gives the path of the sound file, which the caller deletes. */
  speak?(speech: Speech): Promise<string>
}

export interface ChatMessage extends ChatAddress {
  currentMessage: string
  chatName?: string | null
  /** The conversation keeps nothing of a message with files: they would be charged again with every later one. */
  files?: GivenFile[]
}

export type GivenFile = SeenFile | ReadFile

/** A file that the engine looks at itself. */
export interface SeenFile {
  kind: 'picture' | 'pdf' | 'video'
  /** As the message calls it. */
  name: string
  content: Buffer
}

/** A file of which the engine gets the words. */
interface ReadFile {
  kind: 'text'
  name: string
  text: string
}

export interface Question {
  instanceId: string
  /** The question. The model gets no other instructions. */
  instructions: string
  /** A customer's words, or the text that the instructions speak of. */
  text: string
  /** In place of the one that answers the chats; Gemini ignores it. */
  model?: string
}

export interface Recording {
  bufferAudio: Buffer
  instanceId: string
}

export interface Speech {
  text: string
  /** The message that is answered. */
  messageId?: string | null
  instanceId: string
}
