import type { InstanceSettings } from '../../../shared/settings.ts'
import type { ChatAddress, ResumableMap } from '../chat/index.ts'
import type { Turn } from '../turn.ts'
import type { Answer, Expected } from './answer.ts'
import type { Awaited } from './awaited.ts'

/** How far a dialogue has come in a chat, and what it has learnt there. */
export interface Progress {
  etapa: string
  /** What the customer was told last. */
  asked?: string
  /** He was told it once more, because nobody had understood him. */
  isRepeated?: boolean
  /** He was asked so long ago that what was true then may have changed, though he may have read the question again since. */
  isLate?: boolean
}

/** Where an answer leads, and what is said then. */
export interface Outcome<P> {
  next: P | 'end'
  says?: string
  /** That promises the customer that somebody gets back to him. */
  owes?: boolean
  /** He need not answer soon: nobody closes the conversation until he writes again. */
  leavesAlone?: boolean
  /** What the customer has said besides. It may answer the next question, which is not asked then. */
  rest?: string
  /** What he wants besides: the other stages hear that, and what is said here follows their answer. */
  wish?: string
  /** What he wanted and has got, for the model that reads what else he wants: the other stages hear that. */
  served?: string
  /** No model could be asked what his answer means: it counts as soon as one can. */
  isUnread?: boolean
  /** What is said only remarks on his answer: he still has to answer the question before it. */
  isRemark?: boolean
}

/** No outcome means that the customer speaks of something else: the turn goes on to the other stages. */
export type Result<P> = Promise<Outcome<P> | undefined>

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

/** A dialogue as its feature writes it down. */
export interface Script<P extends Progress> {
  /** The chats that are in the dialogue; whoever takes one out ends it there. */
  chats: ResumableMap<P>
  steps: { [E in P['etapa']]: Step<P, E> }
  /** Comes before every step, for words that count at any time. */
  inAnyStage?: Reader<P>
  afterFailure(progress: P, chat: ChatAddress): Outcome<P>
  /** What somebody types with the word that begins the dialogue: the password that it asks for, or nothing yet. */
  typedAtOnce?(words: string, chat: ChatAddress): string | undefined
  /** What is said to who gives up. */
  farewell?(turn: Turn, progress: P): Promise<string>
  /** For the stages that wait for something else than a text. */
  awaits?: { [E in P['etapa']]?: Awaited }
  /** Nobody waits for the customer any longer than this; his answer counts all the same, while the question is the last. */
  patienceMs?: number | ((progress: P) => number)
  /** Who speaks of something else after that had come here by mistake, and is not led back. */
  isLeftInSilence?: boolean
  /** What comes of the customer's silence, if anything. */
  inSilence?(turn: Turn, progress: P): Result<P>
  /** He has answered, but no model can be asked what it means: the wait goes on. */
  whileUnread?(turn: Turn): Promise<unknown>
  /** The customer may just as well speak of something else: nobody has to wait for the end. */
  isOptional?: boolean
  evenIfTakenOver?: boolean
  /** It stands beside the conversation, which goes on where it was. */
  isAside?: boolean
  /** Whether nothing but this dialogue can be meant, whoever has spoken since its question. */
  isMeantBy?(turn: Turn, progress: P): Promise<boolean>
  /** Whether the owner wants the dialogue. */
  isOn?(settings: InstanceSettings): boolean
}

/** What a dialogue waits for at the stage that it has reached. */
export const awaitedAt = <P extends Progress>({ awaits }: Script<P>, { etapa }: P): Awaited =>
  awaits?.[etapa as P['etapa']] ?? 'text'
