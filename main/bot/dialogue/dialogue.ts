import { type ChatAddress, type ChatMap, hasMessages, silence, takeMessages } from '../chat/index.ts'
import type { Chat } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { type Awaited, dialogues } from './awaited.ts'

/** How far a dialogue has come in a chat, and what it has learnt there. */
interface Progress {
  etapa: string
  /** What the customer was told last. */
  asked?: string
}

/** Where an answer leads, and what is said then. */
export interface Outcome<P> {
  next: P | 'end'
  says?: string
}

/** Takes an answer. No outcome means that it was none: the turn goes on to the other stages. */
export type Step<P extends Progress, E extends P['etapa'] = P['etapa']> = (
  turn: Turn,
  progress: P & { etapa: E },
) => Promise<Outcome<P> | undefined>

interface Script<P extends Progress> {
  /** The chats that are in the dialogue; whoever takes one out ends it there. */
  chats: ChatMap<P>
  steps: { [E in P['etapa']]: Step<P, E> }
  /** Comes before every step, for words that count at any time. */
  inAnyStage?: Step<P>
  afterFailure(progress: P): Outcome<P>
  /** For the stages that wait for something else than a text. */
  awaits?: { [E in P['etapa']]?: Awaited }
  /** The dialogue ends when the customer has been silent for so long. */
  patienceMs?: number
  /** The customer may just as well speak of something else: nobody has to wait for the end. */
  isOptional?: boolean
  evenIfTakenOver?: boolean
}

/** A conversation that leads from question to question: a table from the stage it has reached to the next step. */
export function dialogue<P extends Progress>(script: Script<P>) {
  const { chats, steps, awaits, patienceMs, isOptional, evenIfTakenOver } = script
  const answered = new WeakSet<P>()
  const progressOf = (chat: ChatAddress) => chats.get(chat)
  const stepOf = ({ etapa }: P) => steps[etapa as P['etapa']]

  /** Leads the dialogue on, or begins it. What is said comes last, so that a refused message undoes nothing. */
  async function goesOn(to: Chat, { next, says = '' }: Outcome<P>): Promise<void> {
    const hadPassword = awaited(to) === 'password'
    const progress = next === 'end' ? undefined : { ...next, asked: says || next.asked }
    if (progress) chats.set(to, progress)
    else chats.delete(to)
    // What came during the step may be the password once more, and must not answer anything else.
    if (hadPassword && awaited(to) !== 'password') takeMessages(to)
    try {
      await to.say(says, { evenIfTakenOver, isNews: !progress })
    } finally {
      if (progress && patienceMs) void endsInSilence(to, progress, patienceMs)
    }
  }

  async function endsInSilence(to: Chat, progress: P, milliseconds: number): Promise<void> {
    const isAwaited = () => progressOf(to) === progress && !answered.has(progress)
    await silence(to, milliseconds, isAwaited)
    if (isAwaited() && !hasMessages(to)) chats.delete(to)
  }

  /** Whoever speaks of something else is not silent, and hears the question again when that is answered. */
  async function waitsOn(turn: Turn, progress: P): Promise<void> {
    await goesOn(turn, { next: progress })
    const waiting = progressOf(turn)
    if (isOptional) return
    turn.lastly = async () => {
      if (progressOf(turn) === waiting) await turn.say(progress.asked ?? '')
    }
  }

  const answers: Stage = async turn => {
    const progress = progressOf(turn)
    if (!progress) return false
    answered.add(progress)
    // A picture without a word answers no question: the model looks at it.
    const isAnswer = awaited(turn) !== 'text' || turn.typedText.trim() !== ''
    const outcome = isAnswer ? await outcomeOf(turn, progress) : undefined
    if (!outcome) {
      if (progressOf(turn) === progress) await waitsOn(turn, progress)
      return false
    }
    if (progressOf(turn) === progress) await goesOn(turn, outcome)
    // The dialogue has ended or begun anew during a long step: that stays so, but what the step has completed is told.
    else if (outcome.next === 'end') await turn.say(outcome.says ?? '', { evenIfTakenOver, isNews: true })
    return true
  }

  async function outcomeOf(turn: Turn, progress: P): Promise<Outcome<P> | undefined> {
    try {
      return (await script.inAnyStage?.(turn, progress)) ?? (await stepOf(progress)(turn, progress))
    } catch (error) {
      console.error(`❌ A etapa "${progress.etapa}" falhou na conversa ${turn.chatId}:`, error)
      return script.afterFailure(progress)
    }
  }

  function awaited(chat: ChatAddress): Awaited | undefined {
    const progress = isOptional ? undefined : progressOf(chat)
    return progress && (awaits?.[progress.etapa as P['etapa']] ?? 'text')
  }

  const question = (chat: ChatAddress) => (isOptional ? undefined : progressOf(chat)?.asked)

  dialogues.push({ awaited, question, answers })
  return { begins: goesOn, answers }
}
