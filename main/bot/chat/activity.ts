import * as v from 'valibot'
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../shared/units.ts'
import { getAskedFilePath, listFile } from '../../storage/index.ts'
import { delay } from '../../timing.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'
import type { Line } from './line.ts'

/** When each chat last wrote something that the assistant was to answer, in milliseconds since 1970. */
const activeChatId = new ChatMap<number>()

const question = v.tuple([v.string(), v.number()])

/** The same of the last day, for the process that follows: of each hour, the first question. */
const askedLately = listFile(getAskedFilePath, item => (v.is(question, item) ? item : undefined))

const keptQuestion = ({ instanceId, chatId }: ChatAddress): number =>
  askedLately.read(instanceId).find(([asking]) => asking === chatId)?.[1] ?? 0

const hourOf = (milliseconds: number) => Math.floor(milliseconds / HOUR_MS)

export function stayActive(chat: ChatAddress): void {
  const now = Date.now()
  const isKept = hourOf(now) === hourOf(lastQuestion(chat))
  activeChatId.set(chat, now)
  if (isKept) return
  const { instanceId, chatId } = chat
  const others = askedLately.read(instanceId).filter(([asking, at]) => asking !== chatId && now - at < DAY_MS)
  askedLately.write(instanceId, [...others, [chatId, now]], { soon: true })
}

/** Gives 0 for a chat that has written nothing since the application was started. */
export const lastQuestion = (chat: ChatAddress): number => activeChatId.get(chat) ?? 0

/** Whether the assistant speaks with the chat: it has answered there within a day, or is about to. */
export const isActive = (chat: ChatAddress): boolean => Date.now() - (lastQuestion(chat) || keptQuestion(chat)) < DAY_MS

/** When somebody last wrote in each chat, the customer or a person on the shop's phone; in milliseconds since 1970. */
const latestMessages = new ChatMap<number>()

let latestMessage = 0

export function breakSilence(chat: ChatAddress, wroteAt: number): void {
  latestMessages.set(chat, Math.max(wroteAt, silentSince(chat)))
  latestMessage = Math.max(wroteAt, latestMessage)
}

/** 0 where nobody has written since the start. */
export const silentSince = (chat: ChatAddress): number => latestMessages.get(chat) ?? 0

/**
 * Waits until nobody has written in a chat for so long, neither the customer nor a person who looks after him; no longer
 * than somebody cares. What was written during a drop counts.
 */
export async function silence(
  chat: ChatAddress & { line: Line },
  milliseconds: number,
  isAwaited: () => boolean,
): Promise<void> {
  let left = milliseconds
  while (left > 0 && isAwaited()) {
    await delay(left)
    while (isAwaited() && !chat.line.isUpToDate) await delay(MINUTE_MS)
    left = silentSince(chat) + milliseconds - Date.now()
  }
}

/** When somebody last wrote in any chat. */
export const allSilentSince = (): number => latestMessage
