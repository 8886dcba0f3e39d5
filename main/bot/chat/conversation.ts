import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'
import { keep, keptOf } from './kept.ts'
import { asksSomething, noteQuestion } from './questions.ts'
import { hasExcludedNumbersByIntervention } from './takeover.ts'

// Who spoke last in each chat. It is written where everything comes in (`router`) and where everything goes out (`sending`);
// features ask, above all what `waiting.ts` makes of it. All times are in milliseconds since 1970.

/** For so long after the last word a conversation goes on. */
export const PATIENCE_MS = 10 * MINUTE_MS

/** Who is answered any later than this has put his phone away: nobody tells him soon after that he is silent. */
const LATE_MS = 30 * MINUTE_MS

/** 0 stands for never since the start. */
interface Conversation {
  /** When the customer last wrote what the assistant was to answer. */
  heardAt: number
  /** When somebody last wrote, the customer or a person on the shop's phone. */
  wroteAt: number
  /** When the customer began to write after a pause, or the assistant to a stranger; until the shop's phone answers. */
  beganAt: number
  /** When the assistant last wrote. */
  saidAt: number
  /** When the customer last wrote what wants an answer. */
  wantsAnswerAt: number
  /** What he wrote until then has its answer. */
  answeredUntil: number
  /** He has only said thanks since he was last answered: what he is told then is said in passing. */
  isThanking: boolean
  isLeftAlone: boolean
}

/** All of them have the same fields, in the same order: the engine reads them faster. */
const newConversation = (): Conversation => ({
  heardAt: 0,
  wroteAt: 0,
  beganAt: 0,
  saidAt: 0,
  wantsAnswerAt: 0,
  answeredUntil: 0,
  isThanking: false,
  isLeftAlone: false,
})
const unknown = newConversation()

const conversations = new ChatMap<Conversation>(undefined, (hidden, numbered) => {
  const known = Object.entries(numbered).filter(([, value]) => value)
  return Object.assign(hidden, Object.fromEntries(known))
})

const conversationIn = (chat: ChatAddress): Conversation => conversations.get(chat) ?? unknown

const change = (chat: ChatAddress, changes: Partial<Conversation>): void =>
  conversations.set(chat, Object.assign(conversations.get(chat) ?? newConversation(), changes))

/** When somebody last wrote in any chat. */
let latestMessage = 0
export const allSilentSince = (): number => latestMessage

/** 0 where nobody has written since the start. */
export const silentSince = (chat: ChatAddress): number => conversationIn(chat).wroteAt

/** When the assistant last wrote; 0 for never since the start. */
export const saidAt = (chat: ChatAddress): number => conversationIn(chat).saidAt

function breakSilence(chat: ChatAddress, at: number): number {
  latestMessage = Math.max(at, latestMessage)
  return Math.max(at, silentSince(chat))
}

const answeredBy = (chat: ChatAddress, until: number) => ({
  answeredUntil: Math.max(until, conversationIn(chat).answeredUntil),
})

/** Nothing that the customer has written so far wants an answer any more. */
export const endsWait = (chat: ChatAddress): void => change(chat, answeredBy(chat, silentSince(chat)))

const waitsSince = ({ wantsAnswerAt, answeredUntil }: Pick<Conversation, 'wantsAnswerAt' | 'answeredUntil'>): number =>
  wantsAnswerAt > answeredUntil ? wantsAnswerAt : 0

/** Since when the customer waits for an answer to what he wrote last; 0 where he has got it. */
export const waitingSince = (chat: ChatAddress): number => waitsSince(conversationIn(chat))

/** "Ok, obrigado" wants no answer. */
export function customerWrote(chat: ChatAddress, at: number, { wantsAnswer }: { wantsAnswer: boolean }): void {
  const earlier = conversationIn(chat)
  const { answeredUntil } = earlier
  const wantsAnswerAt = wantsAnswer ? at : earlier.wantsAnswerAt
  change(chat, {
    beganAt: at - earlier.wroteAt > PATIENCE_MS ? at : earlier.beganAt,
    wroteAt: breakSilence(chat, at),
    wantsAnswerAt,
    isThanking: !waitsSince({ wantsAnswerAt, answeredUntil }),
    isLeftAlone: false,
  })
  // The person may answer tomorrow, after a restart. Until then nobody reminds the customer of the shop.
  if (wantsAnswer && hasExcludedNumbersByIntervention(chat)) keep(chat, { owesSince: at })
}

/** A person has answered on the shop's phone, or is still to; what the customer says next is meant for him. */
export function personWrote(chat: ChatAddress, at: number, { owes }: { owes: boolean }): void {
  change(chat, { ...answeredBy(chat, at), wroteAt: breakSilence(chat, at), beganAt: 0 })
  const { owesSince, asked } = keptOf(chat)
  if (owes || owesSince || asked) keep(chat, { owesSince: owes ? at : undefined, asked: undefined })
}

/** Whether something on the shop's phone comes so soon after a message, and after the one that began a conversation. */
export function promptness(chat: ChatAddress, at: number, milliseconds: number) {
  const isSoonAfter = (message: number) => at - message <= milliseconds
  return {
    isPrompt: isSoonAfter(Math.max(saidAt(chat), silentSince(chat))),
    isFirst: isSoonAfter(conversationIn(chat).beganAt),
  }
}

/** The phone has answered by itself: the next answer there is a person's. */
export const phoneAnswered = (chat: ChatAddress): void => change(chat, { beganAt: 0 })

/** What something that the customer reads does to the conversation. */
export interface Effect {
  /** The name of what waits for the answer: his next message goes there, unless somebody else speaks before. */
  asks?: string
  /** Somebody is to get back to him: he waits for the shop from here on, and is not silent. */
  owes?: boolean
  /** It tells him something in passing: a question that was open stays so, unless this asks something itself. */
  inPassing?: boolean
  /** It is the last word: until he writes again, nobody closes the conversation or asks for a rating. */
  leavesAlone?: boolean
  /** It answers him. What goes out once, of the shop's own accord, does not, unless this says so. */
  isAnswer?: boolean
  /** The message that says it. */
  messageId?: string
}

/** A way out that is named in passing: "- Se você já comprou, responda com JÁ COMPREI." */
const hints = /^- (se|if|si) .* (responda com|reply with|responde con) \p{L}{3}.*/gimu

/** An answer belongs to what the customer had written by `since`: what came meanwhile has its own. */
export function shopSaid(chat: ChatAddress & { since: number }, words: string, effect: Effect): void {
  const { asks, owes, inPassing, isAnswer, leavesAlone } = effect
  const earlier = conversationIn(chat)
  const isInPassing = inPassing || (isAnswer && earlier.isThanking)
  const isHeldOpen = isInPassing && !asks && !asksSomething(words.replace(hints, ''))
  const waited = waitsSince(earlier)
  const isLate = isAnswer && waited > 0 && now() - waited > LATE_MS
  change(chat, {
    saidAt: now(),
    ...(earlier === unknown && { beganAt: now() }),
    ...(isAnswer && answeredBy(chat, chat.since)),
    ...((leavesAlone || isLate) && { isLeftAlone: true }),
  })
  if (!isHeldOpen) noteQuestion(chat, effect)
  if (owes) keep(chat, { owesSince: now() })
}

export const isLeftAlone = (chat: ChatAddress): boolean => conversationIn(chat).isLeftAlone

const hourOf = (milliseconds: number) => Math.floor(milliseconds / HOUR_MS)

/** The assistant is to answer what the customer has just written. */
export function stayActive(chat: ChatAddress): void {
  const at = now()
  const isKept = hourOf(at) === hourOf(heardAt(chat))
  change(chat, { heardAt: at })
  if (!isKept) keep(chat, { activeAt: at })
}

/** When the customer last wrote what the assistant was to answer; 0 for nothing since the start. */
export const heardAt = (chat: ChatAddress): number => conversationIn(chat).heardAt

/** Whether the assistant speaks with the chat: it has answered there within a day, or is about to. */
export const isActive = (chat: ChatAddress): boolean => now() - (heardAt(chat) || (keptOf(chat).activeAt ?? 0)) < DAY_MS
