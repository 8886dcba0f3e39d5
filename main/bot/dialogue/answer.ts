import type { Turn } from '../turn.ts'
import { givesUpIn, wantsToBeLeftAlone, yesOrNoIn } from '../words/index.ts'
import { readAnswer } from './reading.ts'

/** Words that a model may answer with, and what each of them says of the customer. */
export type Words = Record<string, string>

/** What a stage wants to hear. */
export interface Expected<P> {
  /** What the answer tells, for the model that reads unclear words: "para que dia ele quer o horário". */
  tells: string | ((progress: P, turn: Turn) => string)
  /** The answer that needs no model to be understood: a number of the list, a date in the form that was asked for. */
  plain?(words: string, progress: P, turn: Turn): string | undefined
  /** How the model is to write it: "a data, no formato DD/MM/AAAA". Without it the customer's own words are the answer. */
  form?: string
  /** The question may offer an answer, which a yes takes up: "pode ser" to "Às 10:00, ainda há vaga com Bia". */
  mayOffer?: boolean
  /**
   * What else the step takes, each by the word in capitals that the model gives for it: a new one or a usual one. What the
   * model is to write behind the word is the answer's rest.
   */
  or?: Words | ((progress: P) => Words)
}

/** An answer as a step gets it: its value, a plain yes or no, or the word for something else that may be said here. */
export interface Answer {
  is: 'value' | 'yes' | 'no' | 'other'
  value: string
  rest?: string
  /** What he asks or wants besides, in his own words. */
  wish?: string
  /** Where he has answered and wants something else of the step, which comes first: the words of his answer. */
  answers?: string
  /** He names more than one: "sexta às 9h e sábado às 9h". */
  hasMore?: boolean
  /** It comes so long after the question that what was true then may have changed. */
  isLate?: boolean
}

/**
 * What is no answer: the customer wants to leave, has still to ask or to think first, speaks of something else, or cannot be
 * understood, be it only because no model can be asked.
 */
export type NoAnswer = 'givesUp' | 'notYet' | 'elsewhere' | 'unclear' | 'unread'

/** The words for what else a step takes. */
export const wordsFor = <P>({ or }: Expected<P>, progress: P): Words | undefined =>
  typeof or === 'function' ? or(progress) : or

interface Asking<P> {
  progress: P
  /** The question as he has read it. */
  asked: string
  expects: Expected<P>
  /** Waits for a model that fails: nobody is asked for plainer words again and again. */
  isPatient?: boolean
}

/** What a customer says to a question in plain words; nothing where a model has to read them. */
export function plainAnswerIn<P>(
  turn: Turn,
  { expects, progress }: Pick<Asking<P>, 'expects' | 'progress'>,
): Answer | NoAnswer | undefined {
  const words = turn.typedText.trim()
  // A picture without a word answers no question: the model looks at it.
  if (!words) return 'notYet'
  const value = expects.plain?.(words, progress, turn)
  if (value !== undefined) return { is: 'value', value }
  if (givesUpIn(words) || wantsToBeLeftAlone(words)) return 'givesUp'
  const is = yesOrNoIn(words)
  return is && !(is === 'yes' && expects.mayOffer) ? { is, value: words } : undefined
}

/** Sorts what a customer says to a question. */
export async function answerIn<P>(turn: Turn, asking: Asking<P>): Promise<Answer | NoAnswer> {
  const plain = plainAnswerIn(turn, asking)
  if (plain) return plain
  const { progress, asked, expects } = asking
  const { tells, form } = expects
  const question = { asked, form, tells: typeof tells === 'string' ? tells : tells(progress, turn) }
  const reading = await readAnswer(turn.instanceId, turn.typedText.trim(), question)
  return 'answer' in reading ? { is: 'value', value: reading.answer } : reading.none
}
