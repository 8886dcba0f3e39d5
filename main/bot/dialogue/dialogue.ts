import {
  type ChatAddress,
  dropLeftOver,
  dropMessages,
  isAsked,
  isOvertaken,
  isWithPerson,
  reopenQuestion,
} from '../chat/index.ts'
import { quotedIn } from '../media/index.ts'
import type { Chat } from '../sending/index.ts'
import { contentOf, hasWaited, type Taken, type Turn } from '../turn.ts'
import { plainWords } from '../words/index.ts'
import { dialogues, opened } from './awaited.ts'
import { type Hearing, isPlain, outcomeOf } from './hearing.ts'
import { isLatePassword, isPasswordFor } from './passwords.ts'
import { patience } from './patience.ts'
import { awaitedAt, type Outcome, type Progress, type Script } from './script.ts'

/** For who has asked something else as well: the next question follows the answer to that. */
const speakingLast = (turn: Turn): Turn => ({
  ...turn,
  async say(...said) {
    turn.lastly = () => turn.say(...said)
    return true
  },
})

/** What a customer is asked now. The same question once more is as old as it was. */
const askedNow = ({ asked, isLate }: Progress, says: string): Partial<Progress> =>
  says && says !== asked ? { asked: says, isLate: undefined } : { asked, isLate }

/** A conversation that leads from question to question: a table from the stage it has reached to the next step. */
export function dialogue<P extends Progress>(script: Script<P>) {
  const { chats, isOptional, isLeftInSilence, evenIfTakenOver, isAside } = script
  const { waitsFor, stopsWaiting, resumes } = patience(script, goesOn)

  /** What a customer has to answer before anything else. */
  const pending = (chat: ChatAddress): P | undefined => (isOptional ? undefined : chats.get(chat))
  const awaited = (chat: ChatAddress) => {
    const progress = pending(chat)
    return progress && awaitedAt(script, progress)
  }

  /** Leads the dialogue on, or begins it. What is said comes last, so that a refused message undoes nothing. */
  async function goesOn(to: Chat | Turn, { next, says = '', ...outcome }: Outcome<P>): Promise<void> {
    const { owes, leavesAlone, isRemark, isUnread } = outcome
    const progress = next === 'end' ? undefined : { ...next, ...askedNow(next, isRemark ? '' : says) }
    stopsWaiting(to)
    opened.delete(to)
    // What he has said to an earlier question must not answer this one.
    if (!isUnread) dropLeftOver(to)
    if (progress) chats.set(to, progress)
    else chats.delete(to)
    // Who need not answer may speak of the question to the model.
    const isNews = !progress || isOptional || undefined
    try {
      const manner = { evenIfTakenOver, isAside, isNews, owes, leavesAlone, isAnswer: isUnread ? false : undefined }
      await to.say(says, { ...manner, asks: progress && chats.name })
    } finally {
      if (progress) waitsFor(to, progress)
    }
  }

  async function answers(turn: Turn): Promise<Taken> {
    if (script.isOn?.(turn.settings) === false) return closes(turn)
    if (!evenIfTakenOver && isWithPerson(turn)) return false
    const isNamed = isAsked(turn, chats.name) || isQuoted(turn) || isLatePassword(script, turn, turn.typedText)
    const isBehind = !isNamed && isOvertaken(turn, chats.name)
    const isLate = !chats.has(turn)
    if (isLate && !isNamed && !isBehind) return false
    const progress = isLate ? comesBack(turn) : chats.get(turn)
    if (!progress) return false
    stopsWaiting(turn)
    // Where somebody else has spoken since, the customer answers that.
    const isMeant = isNamed || (await script.isMeantBy?.(turn, progress))
    const hearing = isBehind && !isMeant ? 'overtaken' : isLate || hasWaited(turn) ? 'late' : undefined
    const isLed = (isMeant || isBehind) && (await guarded(turn, () => leads(turn, progress, hearing)))
    if (isLed) return isLed
    // A question that nobody has to answer closes none that he was in the middle of.
    if (isMeant && isOptional) reopenQuestion(turn)
    if (chats.get(turn) !== progress) return false
    if (isLate && (isOptional || isLeftInSilence || !isNamed)) chats.leaves(turn)
    else staysOpen(turn, progress)
    return false
  }

  /** Nobody waited for the customer any more: he goes on where he was. */
  function comesBack(turn: Turn): P | undefined {
    const latest = chats.latest(turn)
    if (!latest) return undefined
    const progress = { ...latest, isLate: true }
    chats.set(turn, progress)
    return progress
  }

  /** What comes while a step takes a password may be the password once more, and must not answer anything else. */
  async function guarded(turn: Turn, work: () => Promise<Taken>): Promise<Taken> {
    const hadPassword = awaited(turn) === 'password'
    try {
      return await work()
    } finally {
      if (hadPassword && awaited(turn) !== 'password') dropMessages(turn)
    }
  }

  /** Who quotes the question answers it, whatever he has read since. */
  function isQuoted(turn: Turn): boolean {
    const asked = plainWords(chats.latest(turn)?.asked ?? '')
    return asked !== '' && turn.heard.some(({ msg }) => plainWords(quotedIn(msg) ?? '') === asked)
  }

  /** Whoever speaks of something else is not silent, and hears the question again when that is answered. */
  function staysOpen(turn: Turn, progress: P): void {
    waitsFor(turn, progress)
    if (isOptional) return
    turn.lastly = async () => {
      if (chats.get(turn) === progress) await repeats(turn)
    }
  }

  /** Asks once more what the customer has to answer. Where no model could answer him, he still waits, and is not silent. */
  async function repeats(to: Chat): Promise<void> {
    const asked = pending(to)?.asked
    if (asked) await to.say(asked, { asks: chats.name, isAnswer: false })
  }

  /** The owner no longer wants the dialogue. Still nobody else learns the password that it has asked for. */
  async function closes(turn: Turn): Promise<boolean> {
    const progress = chats.has(turn) || isAsked(turn, chats.name) ? chats.latest(turn) : undefined
    if (!progress) return false
    const says = isPasswordFor(script, turn, turn.typedText) ? await script.farewell?.(turn, progress) : undefined
    await goesOn(turn, { next: 'end', says })
    return says !== undefined
  }

  /** Runs a step, and goes where it leads; false where it leads nowhere, or what the customer has got by it. */
  async function leads(turn: Turn, progress: P, hearing?: Hearing): Promise<Taken> {
    const outcome = await outcomeOf(script, turn, progress, hearing)
    if (!outcome) return false
    const { next, says, rest, wish, served = true } = outcome
    const to = wish && next !== 'end' ? speakingLast(turn) : turn
    if (rest && next !== 'end') {
      const asking = { ...next, asked: says }
      chats.set(turn, asking)
      const isAnswered = await leads({ ...to, typedText: rest }, asking, isOptional ? undefined : 'early')
      if (isOptional) return isAnswered
      if (!isAnswered) await goesOn(to, { next, says })
    } else if (chats.get(turn) === progress) await goesOn(to, outcome)
    // The dialogue has ended or begun anew during a long step: that stays so, but what the step has completed is told.
    else if (next === 'end') await to.say(says ?? '', { evenIfTakenOver, isNews: true, owes: outcome.owes })
    if (wish) Object.assign(turn, contentOf([{ ...turn.heard.at(-1)!, words: wish }]))
    return !wish && served
  }

  dialogues.push({
    name: chats.name,
    isOptional,
    typedAtOnce: script.typedAtOnce,
    isOpen: chat => chats.latest(chat) !== undefined,
    isQuoted,
    async isMeantBy(turn) {
      const progress = chats.get(turn)
      return progress !== undefined && (await script.isMeantBy?.(turn, progress)) === true
    },
    awaited,
    asked: chat => pending(chat)?.asked,
    repeats,
    isPassword: (chat, typed) => isPasswordFor(script, chat, typed),
    isPlain: turn => isPlain(script, turn),
    answers,
    resumes,
  })
  return { begins: goesOn, answers }
}
