import type { AnyMessageContent } from 'baileys'
import { now } from '../../clock.ts'
import { type Floor, knownAs, lineOf, type Unsaid } from '../chat/index.ts'
import { sendFile } from './files.ts'
import { type Manner, post, type Recipient } from './post.ts'
import { sendMessage, sendSplitMessages, sendTexts } from './texts.ts'
import { sendAudioWithAI } from './voice.ts'

/**
 * A chat for whoever has something to say there. A broken line holds it up; where a person has taken the chat over,
 * nothing is sent, and the answer is false.
 */
export interface Chat extends Recipient {
  /** Types and sends a text. Raises when WhatsApp refuses it. */
  say(text: string, manner?: Manner): Promise<boolean>
  /** Sends an answer sentence by sentence or in larger parts, as the owner likes it. */
  answer(text: string, manner?: Manner): Promise<boolean>
  /** Answers by voice, or in writing where that cannot be. */
  speak(answer: string, messageId?: string | null, manner?: Manner): Promise<boolean>
  /** False also when the file is missing or refused. */
  sendFile(filePath: string, relatedMessage?: string, manner?: Manner): Promise<boolean>
  /** Sends any other content. Raises when WhatsApp refuses it. */
  send(content: AnyMessageContent, manner?: Manner): Promise<boolean>
}

/** A chat in which nothing is said, however much somebody has to say there. */
export function inSilence(to: Chat): Chat {
  const say = async () => false
  return { ...to, say, answer: say, speak: say, sendFile: say, send: say }
}

/** For what belongs to an earlier moment, `since` says when that was. */
export function chat(instanceId: string, chatId: string, since = now(), floor?: Floor): Chat {
  const to: Recipient = { instanceId, chatId: knownAs(chatId), since, line: lineOf(instanceId), floor }
  return {
    ...to,
    say: (messageToSend, manner) => sendMessage({ ...to, ...manner, messageToSend }),
    answer: (answer, manner) => sendSplitMessages({ ...to, ...manner, answer }),
    speak: (answer, messageId, manner) => sendAudioWithAI({ ...to, ...manner, answer, messageId }),
    sendFile: (filePath, relatedMessage, manner) => sendFile({ ...to, ...manner, filePath, relatedMessage }),
    send: (content, manner) => post({ ...to, ...manner }, content),
  }
}

/** Ends an answer that a crash has cut off: what has arrived does not come twice. */
export async function finish(
  instanceId: string,
  floor: Floor,
  { chatId, since, speech, manner }: Unsaid,
): Promise<void> {
  const to: Recipient & Manner = { instanceId, chatId, since, line: lineOf(instanceId), floor, ...manner }
  if ('texts' in speech) await sendTexts(to, speech.texts, speech.said)
  else if ('spoken' in speech) await sendAudioWithAI({ ...to, answer: speech.spoken, messageId: speech.messageId })
  else await sendFile({ ...to, filePath: speech.filePath, relatedMessage: speech.caption })
}
