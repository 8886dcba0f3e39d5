import { now } from '../../clock.ts'
import { inBackground } from '../../timing.ts'
import {
  askedBy,
  type ChatAddress,
  ChatMap,
  dropMessages,
  hasMessages,
  isAsked,
  isOvertaken,
  isUnanswered,
  isWithPerson,
  reopenQuestion,
  silence,
} from '../chat/index.ts'
import { quotedIn } from '../media/index.ts'
import { type Chat, chat } from '../sending/index.ts'
import { contentOf, silentTurn, type Taken, type Turn } from '../turn.ts'
import { hesitates, plainWords, promisesMore } from '../words/index.ts'
import { type Awaited, dialogues, opened } from './awaited.ts'
import { afterFailure, awaitedAt, type Hearing, isSurelyPassword, mayBePassword, outcomeOf } from './hearing.ts'
import type { Outcome, Progress, Script } from './script.ts'

/** For who has asked something else as well: the next question follows the answer to that. */
const speakingLast = (turn: Turn): Turn => ({
  ...turn,
  async say(...said) {
    turn.lastly = () => turn.say(...said)
    return true
  },
})

/** A conversation that leads from question to question: a table from the stage it has reached to the next step. */
export function dialogue<P extends Progress>(script: Script<P>) {
  const { chats, patienceMs, isOptional, evenIfTakenOver } = script
  /** The latest wait for each customer's answer. */
  const waits = new ChatMap<object>()
  const isLastAsked = (chat: ChatAddress) => isAsked(chat, chats.name)
  /** Where nobody waits any more, but the question is still the last thing that the customer has read. */
  const leftOpen = (chat: ChatAddress) => (isLastAsked(chat) ? chats.latest(chat) : undefined)

  /** Leads the dialogue on, or begins it. What is said comes last, so that a refused message undoes nothing. */
  async function goesOn(to: Chat | Turn, { next, says = '', owes, leavesAlone, isRemark }: Outcome<P>): Promise<void> {
    const hadPassword = awaited(to) === 'password'
    const progress = next === 'end' ? undefined : { ...next, asked: isRemark || !says ? next.asked : says }
    waits.delete(to)
    opened.delete(to)
    if (progress) chats.set(to, progress)
    else chats.delete(to)
    // What came during the step may be the password once more, and must not answer anything else.
    if (hadPassword && awaited(to) !== 'password') dropMessages(to)
    // Who need not answer may speak of the question to the model.
    const isNews = !progress || isOptional || undefined
    try {
      await to.say(says, { evenIfTakenOver, isNews, asks: progress && chats.name, owes, leavesAlone })
    } finally {
      if (progress) waitsFor(to, progress)
    }
  }

  const patienceAt = (progress: P): number =>
    (typeof patienceMs === 'function' ? patienceMs(progress) : patienceMs) ?? 0

  const waitsFor = (to: Chat | Turn, progress: P): void =>
    inBackground(`A espera por ${to.chatId} (${progress.etapa}) falhou`, () => hearsSilence(to, progress))

  async function hearsSilence(to: Chat | Turn, progress: P): Promise<void> {
    const milliseconds = patienceAt(progress)
    if (!milliseconds) return
    const wait = {}
    waits.set(to, wait)
    const isAwaited = () => waits.get(to) === wait && chats.get(to) === progress
    await silence(to, milliseconds, isAwaited)
    if (!isAwaited() || hasMessages(to)) return
    chats.leaves(to)
    if (!script.inSilence || isWithPerson(to)) return
    const turn = silentTurn(chat(to.instanceId, to.chatId), 'heard' in to ? to.chatName : undefined)
    const outcome = await script.inSilence(turn, progress).catch(error => afterFailure(script, turn, progress, error))
    if (outcome && chats.latest(to) === progress) await goesOn(turn, outcome)
  }

  /** Whoever speaks of something else is not silent, and hears the question again when that is answered. */
  function waitsOn(turn: Turn, progress: P): void {
    waitsFor(turn, progress)
    if (isOptional) return
    turn.lastly = async () => {
      // Where no model could answer, he still waits, and is not silent.
      if (chats.get(turn) === progress) await turn.say(progress.asked ?? '', { asks: chats.name, isAnswer: false })
    }
  }

  /** The owner no longer wants the dialogue. Still nobody else learns the password that it has asked for. */
  async function closes(turn: Turn): Promise<boolean> {
    const progress = chats.get(turn) ?? leftOpen(turn)
    if (!progress) return false
    const says = isPassword(turn, turn.typedText) ? await script.farewell?.(turn, progress) : undefined
    await goesOn(turn, { next: 'end', says })
    return says !== undefined
  }

  /** Who quotes the question answers it, whatever he has read since. */
  function isQuoted(turn: Turn): boolean {
    const asked = plainWords(chats.latest(turn)?.asked ?? '')
    return asked !== '' && turn.heard.some(({ msg }) => plainWords(quotedIn(msg) ?? '') === asked)
  }

  async function answers(turn: Turn): Promise<Taken> {
    if (script.isOn?.(turn.settings) === false) return closes(turn)
    if (!evenIfTakenOver && isWithPerson(turn)) return false
    const isNamed = isLastAsked(turn) || isQuoted(turn) || isLatePassword(turn, turn.typedText)
    const isBehindOffer = !isNamed && isOvertaken(turn, chats.name)
    const open = chats.has(turn) || !(isNamed || isBehindOffer) ? undefined : chats.latest(turn)
    const progress = chats.get(turn) ?? open
    if (!progress) return false
    if (open) chats.set(turn, open)
    waits.delete(turn)
    // Where somebody else has spoken since, the customer answers that.
    const isMeant = isNamed || (await script.isMeantBy?.(turn, progress))
    const hearing = isBehindOffer && !isMeant ? 'behindOffer' : open && 'late'
    const isLed = (isMeant || isBehindOffer) && (await leads(turn, progress, hearing))
    if (isLed) return isLed
    // A question that nobody has to answer closes none that he was in the middle of.
    if (isMeant && isOptional) reopenQuestion(turn)
    if (chats.get(turn) !== progress) return false
    // "Pera, vou ver a placa": whoever says that his answer follows has time for it.
    const isStillAnswering = promisesMore(turn.typedText) || hesitates(turn.typedText)
    if (open && !(isNamed && isStillAnswering)) chats.leaves(turn)
    else waitsOn(turn, progress)
    return false
  }

  /** Runs a step, and says where it leads; false where it leads nowhere, or what the customer has got by it. */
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
    else if (outcome.next === 'end') {
      await to.say(outcome.says ?? '', { evenIfTakenOver, isNews: true, owes: outcome.owes })
    }
    if (wish) Object.assign(turn, contentOf([{ ...turn.heard.at(-1)!, words: wish }]))
    return !wish && served
  }

  function awaited(chat: ChatAddress): Awaited | undefined {
    if (isOptional) return undefined
    const progress = chats.get(chat)
    return progress && awaitedAt(script, progress)
  }

  /** Offers may have come since he was asked for it, but he has written nothing. */
  function isLatePassword(chat: ChatAddress, typed: string): boolean {
    const progress = chats.latest(chat)
    if (!progress?.asked || awaitedAt(script, progress) !== 'password') return false
    return isSurelyPassword(typed) && isUnanswered(chat, progress.asked)
  }

  function isPassword(chat: ChatAddress, typed: string): boolean {
    const open = leftOpen(chat)
    return (
      awaited(chat) === 'password' ||
      isLatePassword(chat, typed) ||
      (open !== undefined && awaitedAt(script, open) === 'password' && mayBePassword(typed))
    )
  }

  async function isMeantBy(turn: Turn): Promise<boolean> {
    const progress = chats.get(turn)
    return progress !== undefined && (await script.isMeantBy?.(turn, progress)) === true
  }
  const asked = (chat: ChatAddress) => (isOptional ? undefined : chats.get(chat)?.asked)

  /** Waits on where the last process has asked a moment ago. */
  function resumes(instanceId: string): void {
    for (const [chatId, progress] of chats.allLatest(instanceId)) {
      const to = chat(instanceId, chatId)
      if (now() - askedBy(to, chats.name) > patienceAt(progress)) continue
      chats.set(to, progress)
      waitsFor(to, progress)
    }
  }

  dialogues.push({
    name: chats.name,
    isOpen: chat => chats.has(chat) || chats.latest(chat) !== undefined,
    isOptional,
    isQuoted,
    isMeantBy,
    awaited,
    isPassword,
    asked,
    typedAtOnce: script.typedAtOnce,
    answers,
    resumes,
  })
  return { begins: goesOn, answers }
}
