import * as v from 'valibot'
import { DAY_MS } from '../../../shared/units.ts'
import { getAskedFilePath, listFile } from '../../storage/index.ts'
import type { ChatAddress } from './chat-map.ts'
import { knownAs, whenNamed } from './names.ts'

/** What the next process has to know of a chat. All times are in milliseconds since 1970. */
interface Kept {
  /** When it wrote to the assistant for the first time in its latest hour. */
  activeAt?: number
  /** Since when the shop owes it an answer. */
  owesSince?: number | null
  /** Until when the customer's appointment lies before him. */
  expectedUntil?: number | null
}

const time = v.nullish(v.number())
const entryForm = v.tuple([v.string(), v.number(), time, time])
type Entry = v.InferOutput<typeof entryForm>

/** The chats of the last day, those that nobody has got back to, and those of who comes. */
const entries = listFile(getAskedFilePath, item => (v.is(entryForm, item) ? item : undefined))

const byChat = new WeakMap<readonly Entry[], Map<string, Entry>>()

export function keptOf({ instanceId, chatId }: ChatAddress): Kept {
  const list = entries.read(instanceId)
  const chats = byChat.get(list) ?? new Map(list.map(entry => [entry[0], entry]))
  byChat.set(list, chats)
  const [, activeAt, owesSince, expectedUntil] = chats.get(knownAs(chatId)) ?? []
  return { activeAt, owesSince, expectedUntil }
}

export function keep(chat: ChatAddress, changes: Omit<Kept, 'activeAt'> = {}): void {
  const { instanceId } = chat
  const chatId = knownAs(chat.chatId)
  const { owesSince, expectedUntil } = { ...keptOf(chat), ...changes }
  const others = entries.read(instanceId).filter(entry => entry[0] !== chatId && isNeeded(entry))
  entries.write(instanceId, [...others, [chatId, Date.now(), owesSince, expectedUntil]], { soon: true })
}

function isNeeded([, activeAt, owesSince, expectedUntil]: Entry): boolean {
  const days = owesSince ? 7 : 1
  return Date.now() < Math.max(activeAt + days * DAY_MS, expectedUntil ?? 0)
}

whenNamed(({ instanceId, chatId }, hiddenId) => {
  const all = entries.read(instanceId)
  const hidden = all.find(([id]) => id === hiddenId)
  if (!hidden) return
  const others = all.filter(entry => entry !== hidden && entry[0] !== chatId)
  const [, ...kept] = hidden
  entries.write(instanceId, [...others, [chatId, ...kept]], { soon: true })
})

/** The customer has an appointment, which is over at this time; 0 when he has given it up. */
export const expectCustomer = (chat: ChatAddress, expectedUntil: number): void => keep(chat, { expectedUntil })

/** Whether the customer has an appointment before him: he has what he wanted. */
export const isExpected = (chat: ChatAddress): boolean => Date.now() < (keptOf(chat).expectedUntil ?? 0)
