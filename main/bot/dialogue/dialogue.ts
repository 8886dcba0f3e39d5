import type { InstanceSettings } from '../../../shared/settings.ts'
import {
  askedAt,
  type ChatAddress,
  ChatMap,
  hasMessages,
  isAsked,
  isWithPerson,
  reopenQuestion,
  silence,
  takeMessages,
} from '../chat/index.ts'
import { isShown } from '../media/index.ts'
import { type Chat, chat } from '../sending/index.ts'
import { contentOf, type Stage, type Turn } from '../turn.ts'
import { givesUpIn, isOnlyThanks } from '../util/index.ts'
import { type Answer, answerIn, type Expected, isLeaving } from './answer.ts'
import { type Awaited, dialogues, opened } from './awaited.ts'

/** How far a dialogue has come in a chat, and what it has learnt there. */
interface Progress {
  etapa: string
  /** What the customer was told last. */
  asked?: string
  /** He was told it once more, because nobody had understood him. */
  isRepeated?: boolean
}

/** Where an answer leads, and what is said then. */
export interface Outcome<P> {
  next: P | 'end'
  says?: string
  /** That promises the customer that somebody gets back to him. */
  owes?: boolean
  /** What the customer has said besides. It may answer the next question, which is not asked then. */
  rest?: string
  /** What he wants besides: the other stages hear that, and what is said here follows their answer. */
  wish?: string
  /** What is said only remarks on his answer: he still has to answer the question before it. */
  isRemark?: boolean
}

/** No outcome means that the customer speaks of something else: the turn goes on to the other stages. */
type Result<P> = Promise<Outcome<P> | undefined>

/** A step that reads the customer's messages itself. */
export type Reader<P extends Progress, E extends P['etapa'] = P['etapa']> = (
  turn: Turn,
  progress: P & { etapa: E },
) => Result<P>

/** A step that gets the answer sorted: whoever gives up, asks something or cannot be understood does not come here. */
export interface Question<P extends Progress, E extends P['etapa'] = P['etapa']> {
  expects: Expected<P & { etapa: E }>
  takes(answer: Answer, turn: Turn, progress: P & { etapa: E }): Result<P>
  /** What is said where nobody has understood the customer; without it the question comes again. */
  again?(turn: Turn, progress: P): Promise<string>
  /** A yes cannot be taken back: who typed it before he had read the question is asked. */
  isLasting?: boolean
}

export type Step<P extends Progress, E extends P['etapa'] = P['etapa']> = Reader<P, E> | Question<P, E>

interface Script<P extends Progress> {
  /** The chats that are in the dialogue; whoever takes one out ends it there. */
  chats: ChatMap<P>
  steps: { [E in P['etapa']]: Step<P, E> }
  /** Comes before every step, for words that count at any time. */
  inAnyStage?: Reader<P>
  afterFailure(progress: P): Outcome<P>
  /** What somebody types with the word that begins the dialogue: the password that it asks for, or nothing yet. */
  typedAtOnce?(words: string, chat: ChatAddress): string | undefined
  /** Ends the dialogue at any time, in plain words: small letters, no accents. */
  leaveWord?: string
  /** What is said to who gives up. */
  farewell?(turn: Turn, progress: P): Promise<string>
  /** For the stages that wait for something else than a text. */
  awaits?: { [E in P['etapa']]?: Awaited }
  /** Nobody waits for the customer any longer than this; his answer counts all the same, while the question is the last. */
  patienceMs?: number | ((progress: P) => number)
  /** What comes of the customer's silence, if anything. */
  inSilence?(turn: Turn, progress: P): Result<P>
  /** The customer may just as well speak of something else: nobody has to wait for the end. */
  isOptional?: boolean
  evenIfTakenOver?: boolean
  /** Whether nothing but this dialogue can be meant, whoever has spoken since its question. */
  isMeantBy?(turn: Turn, progress: P): Promise<boolean>
  /** Whether the owner wants the dialogue. */
  isOn?(settings: InstanceSettings): boolean
}

/** Nobody has read a question and answered it any sooner. */
const READING_MS = 2000

/** How a step hears something: long after its question, or before it, in words that have answered another one. */
type Hearing = 'late' | 'early'

/** For who has asked something else as well: what is said to him follows the answer to that. */
const speakingLast = (turn: Turn): Turn => ({
  ...turn,
  async say(...said) {
    turn.lastly = () => turn.say(...said)
    return true
  },
})

/** Whether a word is among what is typed that nobody greets, thanks or gives up with. */
const mayBePassword = (typed: string): boolean =>
  typed.split('\n').some(line => /^(\S*\d\S*|\S{6,})$/.test(line.trim()) && !isOnlyThanks(line) && !givesUpIn(line))

/** A conversation that leads from question to question: a table from the stage it has reached to the next step. */
export function dialogue<P extends Progress>(script: Script<P>) {
  const { chats, steps, awaits, patienceMs, leaveWord, isOptional, evenIfTakenOver } = script
  /** Where nobody waits any more, but the question is still the last thing that the customer has read. */
  const left = new ChatMap<P>()
  /** The latest wait for each customer's answer. */
  const waits = new ChatMap<object>()
  const isLastAsked = (chat: ChatAddress) => isAsked(chat, script)
  const leftOpen = (chat: ChatAddress) => (isLastAsked(chat) ? left.get(chat) : undefined)
  const stepOf = ({ etapa }: P): Step<P> => steps[etapa as P['etapa']]
  const wantedBy = ({ etapa }: P): Awaited => awaits?.[etapa as P['etapa']] ?? 'text'

  /** Leads the dialogue on, or begins it. What is said comes last, so that a refused message undoes nothing. */
  async function goesOn(to: Chat | Turn, { next, says = '', owes, isRemark }: Outcome<P>): Promise<void> {
    const hadPassword = awaited(to) === 'password'
    const progress = next === 'end' ? undefined : { ...next, asked: isRemark || !says ? next.asked : says }
    waits.delete(to)
    left.delete(to)
    opened.delete(to)
    if (progress) chats.set(to, progress)
    else chats.delete(to)
    // What came during the step may be the password once more, and must not answer anything else.
    if (hadPassword && awaited(to) !== 'password') takeMessages(to)
    // Who need not answer may speak of the question to the model.
    const isNews = !progress || isOptional || undefined
    try {
      await to.say(says, { evenIfTakenOver, isNews, asks: progress && script, owes })
    } finally {
      if (progress) void waitsFor(to, progress)
    }
  }

  async function waitsFor(to: Chat | Turn, progress: P): Promise<void> {
    const milliseconds = typeof patienceMs === 'function' ? patienceMs(progress) : patienceMs
    if (!milliseconds) return
    const wait = {}
    waits.set(to, wait)
    const isAwaited = () => waits.get(to) === wait && chats.get(to) === progress
    await silence(to, milliseconds, isAwaited)
    if (!isAwaited() || hasMessages(to)) return
    chats.delete(to)
    left.set(to, progress)
    if (!script.inSilence || !('heard' in to) || isWithPerson(to)) return
    const { instanceId, chatId } = to
    const turn: Turn = { ...to, ...chat(instanceId, chatId), heard: [], typedText: '', text: '' }
    const outcome = await script.inSilence(turn, progress).catch(error => failure(turn, progress, error))
    if (outcome && left.get(to) === progress) await goesOn(turn, outcome)
  }

  /** Whoever speaks of something else is not silent, and hears the question again when that is answered. */
  function waitsOn(turn: Turn, progress: P): void {
    void waitsFor(turn, progress)
    if (isOptional) return
    turn.lastly = async () => {
      if (chats.get(turn) === progress) await repeats(turn)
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

  const answers: Stage = async turn => {
    if (script.isOn?.(turn.settings) === false) return closes(turn)
    if (!evenIfTakenOver && isWithPerson(turn)) return false
    const open = chats.has(turn) ? undefined : leftOpen(turn)
    const progress = chats.get(turn) ?? open
    if (!progress) return false
    if (open) chats.set(turn, open)
    waits.delete(turn)
    // Where somebody else has spoken since, the customer answers that.
    const isMeant = isLastAsked(turn) || (await script.isMeantBy?.(turn, progress))
    if (isMeant && (await leads(turn, progress, open && 'late'))) return true
    // A question that nobody has to answer closes none that he was in the middle of.
    if (isMeant && isOptional) reopenQuestion(turn)
    if (chats.get(turn) !== progress) return false
    if (open) chats.delete(turn)
    else waitsOn(turn, progress)
    return false
  }

  /** Runs a step, and says where it leads; false where it leads nowhere. */
  async function leads(turn: Turn, progress: P, hearing?: Hearing): Promise<boolean> {
    const outcome = await outcomeOf(turn, progress, hearing)
    if (!outcome) return false
    const { next, says, rest, wish } = outcome
    const to = wish ? speakingLast(turn) : turn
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
    return !wish
  }

  async function outcomeOf(turn: Turn, progress: P, hearing?: Hearing): Result<P> {
    try {
      const outcome = await script.inAnyStage?.(turn, progress)
      if (outcome) return outcome
      const step = stepOf(progress)
      if (typeof step !== 'function') return await sorted(turn, progress, step, hearing)
      return mayBeAnswer(turn, progress, hearing === 'late') ? await step(turn, progress) : undefined
    } catch (error) {
      const outcome = failure(turn, progress, error)
      return hearing === 'early' ? undefined : outcome
    }
  }

  function failure({ chatId }: ChatAddress, progress: P, error: unknown): Outcome<P> {
    console.error(`❌ A etapa "${progress.etapa}" falhou na conversa ${chatId}:`, error)
    return { ...script.afterFailure(progress), isRemark: true }
  }

  async function sorted(turn: Turn, progress: P, step: Question<P>, hearing?: Hearing): Result<P> {
    const { expects } = step
    const { asked = '' } = progress
    const answer = await answerIn(turn, { progress, asked, leaveWord, expects })
    const isAnswer = typeof answer === 'object'
    // Whoever has not been asked yet refuses nothing, and may speak of anything.
    if (hearing === 'early' && !(isAnswer && answer.is === 'value')) return undefined
    if (isAnswer && answer.is !== 'no' && step.isLasting && !hasRead(turn)) return { next: progress, says: asked }
    const takes = (answer: Answer) => step.takes(answer, turn, { ...progress, isRepeated: false })
    if (isAnswer) {
      const outcome = await takes({ ...answer, isLate: hearing === 'late' })
      return outcome && { ...outcome, wish: answer.wish }
    }
    if (answer === 'givesUp' && (script.farewell || !isOptional)) {
      return { next: 'end', says: await script.farewell?.(turn, progress) }
    }
    // Who need not answer is not asked again: what nobody understands is the step's, and may be everybody's.
    if (isOptional) return answer === 'unclear' ? takes({ is: 'other', value: '' }) : undefined
    if (answer === 'elsewhere' || hearing === 'late' || progress.isRepeated) return undefined
    const says = (await step.again?.(turn, progress)) ?? asked
    return { next: { ...progress, isRepeated: true }, says, isRemark: true }
  }

  /** Whether the customer had read the question when he wrote. */
  const hasRead = (turn: Turn): boolean => (turn.heard.at(-1)?.at ?? Infinity) > askedAt(turn) + READING_MS

  /** Whether a step that reads the customer's messages itself may find there what it has asked for. */
  function mayBeAnswer({ typedText, heard }: Turn, progress: P, isLate: boolean): boolean {
    const wanted = wantedBy(progress)
    // A picture without a word answers no question: the model looks at it.
    if (wanted === 'text') return isOptional || (!isLate && typedText.trim() !== '')
    if (!isLate) return true
    return wanted === 'file' ? heard.some(({ msg }) => isShown(msg)) : mayBePassword(typedText)
  }

  function awaited(chat: ChatAddress): Awaited | undefined {
    if (isOptional) return undefined
    const progress = chats.get(chat)
    return progress && wantedBy(progress)
  }

  function isPassword(chat: ChatAddress, typed: string): boolean {
    const open = leftOpen(chat)
    return awaited(chat) === 'password' || (open !== undefined && wantedBy(open) === 'password' && mayBePassword(typed))
  }

  async function repeats(to: Chat): Promise<void> {
    const { asked = '' } = (!isOptional && chats.get(to)) || {}
    await to.say(asked, { asks: script })
  }
  const isLeftBy = (turn: Turn) => chats.has(turn) && isLastAsked(turn) && isLeaving(turn.typedText.trim(), leaveWord)

  dialogues.push({ isLastAsked, awaited, isPassword, repeats, isLeftBy, typedAtOnce: script.typedAtOnce, answers })
  return { begins: goesOn, answers }
}
