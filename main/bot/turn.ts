import type { InstanceSettings } from '../../shared/settings.ts'
import type { WaMessage } from '../../shared/whatsapp.ts'
import { now } from '../clock.ts'
import { settings } from '../state.ts'
import { type Heard, isWithPerson } from './chat/index.ts'
import { isTrouble, patiently } from './llm/index.ts'
import type { Chat } from './sending/index.ts'
import { isWord } from './words/index.ts'

/** A chat's turn: everything that the customer wrote since the last one, answered together. */
export interface Turn extends Chat {
  /** What the account's owner wanted when the turn began. */
  settings: InstanceSettings
  chatName?: string | null
  /** All of the customer's messages, as they arrived. */
  heard: Heard[]
  /** The latest of them. */
  msg: WaMessage
  /** His own words in one text, as typed: for what is stored or sent on. Files alone give none. */
  typedText: string
  /** The same in lower case, for comparisons. Whoever can do something with what pictures alone show asks `gistOf`. */
  text: string
  /** Since when he waits because no model can be asked, in milliseconds since 1970. */
  failingSince?: number
  /** Frees the chat for its next turn. The pipeline does it when the stages are through; whoever is earlier may. */
  ends(): void
  /** What follows when the stages are through: a question to the customer comes after all that he has asked himself. */
  lastly?(): Promise<unknown>
}

/** What a turn says with these messages, of which there is one at least. */
export function contentOf(heard: Heard[]): Pick<Turn, 'heard' | 'msg' | 'typedText' | 'text'> {
  // Many tap twice.
  const typedText = [...new Set(heard.flatMap(({ words }) => words || []))].join('\n')
  return { heard, msg: heard.at(-1)!.msg, typedText, text: typedText.toLowerCase() }
}

/** Whether everything in a turn has waited until a model could read it: nothing in it is new to the customer. */
export const hasWaited = ({ heard }: Turn): boolean =>
  heard.length > 0 && heard.every(({ readBefore }) => readBefore !== undefined)

/** Whether all of it was said to a person of the shop, who has left it unanswered. */
export const wasForPerson = ({ heard }: Turn): boolean =>
  heard.length > 0 && heard.every(({ wasForPerson }) => wasForPerson)

/** A chat's turn with these messages, of which there is one at least. */
export function turnOf(to: Chat, heard: Heard[], ends = () => {}): Turn {
  const content = contentOf(heard)
  return { ...to, ...content, settings: settings.get(to.instanceId)!, chatName: content.msg.pushName, ends }
}

/** The turn of a chat in which nobody has written. */
export function silentTurn(to: Chat, chatName?: string | null): Turn {
  const msg = { key: { remoteJid: to.chatId } }
  return { ...to, settings: settings.get(to.instanceId)!, chatName, msg, heard: [], typedText: '', text: '', ends() {} }
}

/** Whether the customer says just this word, also in one message of several: many greet first. */
export const saysWord = ({ heard, text }: Pick<Turn, 'heard' | 'text'>, word: string): boolean =>
  [text, ...heard.map(({ words }) => words)].some(words => isWord(words, word))

/**
 * Whether somebody took a turn, which then ends. Where he saw to one wish only, he names that, and the next stages hear what
 * else the customer wants: "marcar um horário".
 */
export type Taken = boolean | string

/** One step of a turn. */
export interface Stage {
  (turn: Turn): boolean | Promise<Taken>
  /** Begins to find out whether the customer wants something of this stage. */
  readsAhead?(turn: Turn): unknown
}

/** Asks a model about a turn, for as long as the customer waits for it while the service fails. */
export async function untilItAnswers<T>(turn: Turn, ask: () => Promise<T>): Promise<T> {
  turn.failingSince ??= now()
  const answer = await patiently(ask, turn.failingSince)
  turn.failingSince = undefined
  return answer
}

/**
 * A stage that sees to what a model finds in the customer's words. Each of them needs a second for that, so that all of
 * them read at the same time; none reads for an owner who has not switched its feature on.
 */
export function wishStage<T>(
  isOn: (settings: InstanceSettings) => boolean,
  reads: (turn: Turn) => Promise<T | undefined>,
  sees: (turn: Turn, wish: T) => Promise<Taken>,
): Stage {
  const readings = new WeakMap<Turn, Promise<T | undefined>>()
  function readsAhead(turn: Turn): Promise<T | undefined> | undefined {
    if (!isOn(turn.settings)) return undefined
    const reading = readings.get(turn) ?? reads(turn)
    readings.set(turn, reading)
    // A failure is the stage's, if the turn gets there.
    reading.catch(() => {})
    return reading
  }
  /** Otherwise the model would soon answer the customer, and nobody would see to his wish. */
  async function readsLater(turn: Turn): Promise<T | undefined> {
    try {
      return await untilItAnswers(turn, () => reads(turn))
    } catch (failure) {
      if (!isTrouble(failure)) throw failure
      return undefined
    }
  }
  async function answers(turn: Turn, reading: Promise<T | undefined>): Promise<Taken> {
    const wish = await reading.catch(() => readsLater(turn))
    readings.delete(turn)
    // A person may have answered him while the service failed.
    return wish === undefined || isWithPerson(turn, turn.since) ? false : sees(turn, wish)
  }
  function stage(turn: Turn) {
    const reading = readsAhead(turn)
    return reading !== undefined && answers(turn, reading)
  }
  return Object.assign(stage, { readsAhead })
}
