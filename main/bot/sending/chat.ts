import type { AnyMessageContent } from 'baileys'
import { lineOf } from '../chat/index.ts'
import { sendFile } from './files.ts'
import { type Manner, post, type Recipient } from './post.ts'
import { sendMessage, sendSplitMessages } from './texts.ts'
import { sendAudioWithAI } from './voice.ts'

/**
 * A chat in which something can be said. A broken line holds it up. False says that nothing was sent, because a person
 * has taken the chat over, or because it has to wait until the customer has answered.
 */
export interface Chat extends Recipient {
  /** Types and sends a text. Raises when WhatsApp refuses it. */
  say(text: string, manner?: Manner): Promise<boolean>
  /** Sends a file with its text; false also when it is missing or refused. */
  sendFile(filePath: string, relatedMessage?: string, manner?: Manner): Promise<boolean>
  /** Sends any other content, of which the model that answers knows these words. Raises when WhatsApp refuses it. */
  send(content: AnyMessageContent, words: string, manner?: Manner): Promise<boolean>
  /** Sends the words of the model that answers in the chat, cut into messages as the owner likes it. */
  answer(text: string): Promise<boolean>
  /** Has them spoken, or sends them in writing where that cannot be. */
  speak(answer: string, messageId?: string | null): Promise<boolean>
}

export function chat(instanceId: string, chatId: string, answering?: Recipient['answering']): Chat {
  const to: Recipient = { instanceId, chatId, line: lineOf(instanceId), answering }
  return {
    ...to,
    say: (messageToSend, manner) => sendMessage(to, { ...manner, messageToSend }),
    sendFile: (filePath, relatedMessage, manner) => sendFile(to, { ...manner, filePath, relatedMessage }),
    send: (content, words, manner) => post(to, { ...manner, content, words }),
    answer: text => sendSplitMessages(to, text),
    speak: (answer, messageId) => sendAudioWithAI(to, answer, messageId),
  }
}
