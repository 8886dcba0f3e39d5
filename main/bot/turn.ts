import type { InstanceSettings } from '../../shared/settings.ts'
import type { WaMessage } from '../../shared/whatsapp.ts'
import { settings } from '../state.ts'
import { inBackground } from '../timing.ts'
import { type ChatAddress, type Heard, lineOf, note } from './chat/index.ts'
import { type Chat, chat } from './sending/index.ts'
import { isWord } from './words/index.ts'

/** A chat's turn: everything that the customer wrote since his last answer, answered together. */
export interface Turn extends Readonly<Chat> {
  /** The account's settings when the turn began. */
  readonly settings: InstanceSettings
  readonly chatName?: string | null
  /** His messages, oldest first; there is one at least. */
  readonly heard: readonly Heard[]
  /** The latest of them. */
  readonly msg: WaMessage
  /** His words in one text, as typed: for storing and sending on. Files alone give none. */
  readonly typedText: string
  /** His words in lower case, for comparisons. */
  readonly text: string
}

/** Whether somebody took a turn, which then ends. */
export type Stage = (turn: Turn) => boolean | Promise<boolean>

/** A stage that has a model look for a wish in the customer's words. All of them look at the same time. */
export interface WishStage<Wish> {
  isOn(settings: InstanceSettings): boolean
  /** Finds nothing where there is no such wish, or nobody can tell. */
  reads(turn: Turn): Promise<Wish | undefined>
  takes(turn: Turn, wish: Wish): Promise<boolean>
}

/** The turn that answers these messages. */
export function turnOf({ instanceId, chatId }: ChatAddress, heard: readonly Heard[]): Turn {
  const { msg } = heard.at(-1)!
  const typedText = heard
    .map(({ words }) => words)
    .filter(Boolean)
    .join('\n')
  const line = lineOf(instanceId)
  let hasBegun = false
  /** With the first words of the answer, the customer sees that his own were read. */
  function speaks(isByModel: boolean): void {
    if (hasBegun) return
    hasBegun = true
    inBackground('Confirmação de leitura', () => line.session?.readMessages(heard.map(({ msg }) => msg.key)))
    // The model that answers later has not heard them, and hears no password.
    if (!isByModel && !heard.some(({ isPassword }) => isPassword)) note({ instanceId, chatId }, 'customer', typedText)
  }
  return {
    ...chat(instanceId, chatId, { speaks }),
    settings: settings.get(instanceId)!,
    chatName: msg.pushName,
    heard,
    msg,
    typedText,
    text: typedText.toLowerCase(),
  }
}

/** Whether the customer says just this word, also in one message of several. */
export const saysWord = ({ heard, typedText }: Pick<Turn, 'heard' | 'typedText'>, word: string): boolean =>
  isWord(typedText, word) || (heard.length > 1 && heard.some(({ words }) => isWord(words, word)))
