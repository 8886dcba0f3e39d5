import { REGISTRATION_WORD } from '../../../../shared/campaigns.ts'
import { HOUR_MS } from '../../../../shared/units.ts'
import { now } from '../../../clock.ts'
import { settings } from '../../../state.ts'
import { reportGuesser } from '../../../whatsapp/status.ts'
import { type ChatAddress, ChatMap } from '../../chat/index.ts'
import { asCalled, tellStaff } from '../../notices/index.ts'
import type { Turn } from '../../turn.ts'
import { isWord } from '../../words/index.ts'
import { textsOf } from './texts/index.ts'

const passwordOf = (instanceId: string): string => settings.get(instanceId)?.SENHA_DISPARO_IA?.trim() ?? ''

const wordsIn = (text: string): string[] => text.split(/\s+/).filter(Boolean)

/**
 * What somebody has typed with the word that begins a registration: behind it, as many words as the password has, or in the
 * lines that follow. Nothing where he begins none.
 */
export function typedAtOnce(words: string, { instanceId }: ChatAddress): string | undefined {
  if (!words.toLowerCase().includes(REGISTRATION_WORD)) return undefined
  const lines = words.trim().split('\n')
  const place = lines.findLastIndex(line => isWord(line, REGISTRATION_WORD))
  if (place >= 0) return lines.slice(place + 1).join('\n')
  const [first = '', ...others] = wordsIn(words)
  const { length } = wordsIn(passwordOf(instanceId))
  const mayBePassword = others.length > 0 && others.length === length
  return mayBePassword && isWord(first, REGISTRATION_WORD) ? others.join(' ') : undefined
}

const MOST_WRONG = 5
const PAUSE_MS = HOUR_MS

interface Failures {
  count: number
  /** When the chat may try again, in milliseconds since 1970. */
  until: number
}

/** Whoever knows the password writes to anybody from the shop's phone: it must not be found by trying. */
const failures = new ChatMap<Failures>()

export const isBarred = (chat: ChatAddress): boolean => now() < (failures.get(chat)?.until ?? 0)

/** Gives what is wrong; nothing for the right password. After a few wrong ones the chat has to wait. */
export function faultOf(typed: string, turn: Turn): string | undefined {
  const { instanceId, chatId } = turn
  const texts = textsOf(instanceId)
  if (isBarred(turn)) return texts.barred
  if (isPassword(typed, passwordOf(instanceId))) {
    failures.delete(turn)
    return undefined
  }
  const { count, until } = failures.get(turn) ?? { count: 0, until: 0 }
  const wrong = until ? 1 : count + 1
  const isTooMuch = wrong >= MOST_WRONG
  failures.set(turn, { count: wrong, until: isTooMuch ? now() + PAUSE_MS : 0 })
  if (!isTooMuch) return texts.wrongPassword
  console.warn(`🔒 A conversa ${chatId} errou a senha de disparos ${wrong} vezes e tem de esperar`)
  tellStaff(instanceId, texts.guessing(asCalled(turn)))
  reportGuesser(instanceId, chatId)
  return texts.barred
}

/** In two messages it may have been typed in parts, or once more. */
function isPassword(typed: string, password: string): boolean {
  const bare = (text = '') => wordsIn(text.toLowerCase()).join('')
  return password !== '' && [typed, typed.trim().split('\n').at(-1)].some(text => bare(text) === bare(password))
}
