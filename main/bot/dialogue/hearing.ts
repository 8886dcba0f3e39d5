import { askedAt, type ChatAddress, leaveForNextTurn } from '../chat/index.ts'
import { isShown } from '../media/index.ts'
import { hasWaited, type Turn } from '../turn.ts'
import { entryIn, yesOrNoIn } from '../words/index.ts'
import { type Answer, answerIn, type NoAnswer, plainAnswerIn } from './answer.ts'
import { mayBePassword } from './passwords.ts'
import { awaitedAt, type Outcome, type Progress, type Question, type Result, type Script, type Step } from './script.ts'

/** Nobody has read a question and answered it any sooner. */
const READING_MS = 2000

/**
 * When a step hears something, unless it is soon after its question: "late" is long after it, "overtaken" after something else
 * that the customer has read since, such as an offer, and "early" before it: his answer to another question may hold this one's.
 */
export type Hearing = 'late' | 'overtaken' | 'early'

const stepAt = <P extends Progress>({ steps }: Script<P>, { etapa }: P): Step<P> => steps[etapa as P['etapa']]

/** Whether no model is needed to understand what a customer says to the question that he was asked. */
export function isPlain<P extends Progress>(script: Script<P>, turn: Turn): boolean {
  const progress = script.chats.latest(turn)
  const step = progress && stepAt(script, progress)
  if (typeof step !== 'object') return true
  // A picture without a word needs one that looks at it.
  return turn.text.trim() !== '' && plainAnswerIn(turn, { expects: step.expects, progress: progress! }) !== undefined
}

/** What comes of a turn at the step that a dialogue has reached. */
export async function outcomeOf<P extends Progress>(
  script: Script<P>,
  turn: Turn,
  progress: P,
  hearing?: Hearing,
): Result<P> {
  const step = stepAt(script, progress)
  try {
    if (hearing === 'overtaken') {
      return mayStillAnswer(turn, step) ? await sorted(script, step, turn, progress, hearing) : undefined
    }
    const outcome = await script.inAnyStage?.(turn, progress)
    if (outcome) return outcome
    if (typeof step !== 'function') return await sorted(script, step, turn, progress, hearing)
    return mayBeAnswer(script, turn, progress, hearing === 'late') ? await step(turn, progress) : undefined
  } catch (error) {
    const outcome = afterFailure(script, turn, progress, error)
    return hearing === 'early' ? undefined : outcome
  }
}

export function afterFailure<P extends Progress>(
  script: Script<P>,
  chat: ChatAddress,
  progress: P,
  error: unknown,
): Outcome<P> {
  console.error(`❌ A etapa "${progress.etapa}" falhou na conversa ${chat.chatId}:`, error)
  return { ...script.afterFailure(progress, chat), isRemark: true }
}

async function sorted<P extends Progress>(
  script: Script<P>,
  step: Question<P>,
  turn: Turn,
  progress: P,
  hearing?: Hearing,
): Result<P> {
  const { asked = '' } = progress
  const isPatient = progress.isRepeated || hearing === 'late' || hearing === 'overtaken'
  const answer = await answerIn(turn, { progress, asked, expects: step.expects, isPatient })
  // Whoever has not been asked yet, or has read an offer since, refuses nothing here, and may speak of anything.
  const mayMeanElse = hearing === 'early' || hearing === 'overtaken'
  if (typeof answer === 'string') return mayMeanElse ? undefined : withoutAnswer(script, step, turn, progress, answer)
  return mayMeanElse && answer.is !== 'value' ? undefined : withAnswer(step, turn, progress, answer, hearing)
}

async function withAnswer<P extends Progress>(
  step: Question<P>,
  turn: Turn,
  progress: P,
  answer: Answer,
  hearing?: Hearing,
): Result<P> {
  const { asked = '' } = progress
  const isAsked = hearing !== 'overtaken' && hasRead(turn)
  if (answer.is !== 'no' && step.isLasting && !isAsked) return { next: progress, says: asked }
  const isLate = progress.isLate || hearing === 'late'
  const outcome = await step.takes({ ...answer, isLate }, turn, { ...progress, isRepeated: false })
  // Who has not read the question is asked it, not told that he has given no answer.
  if (hearing === 'early' && outcome?.isRemark && !outcome.says?.includes(asked)) return undefined
  // What he wanted besides when he wrote it was heard then.
  const wish = hearing === 'early' ? undefined : answer.wish
  return outcome && { ...outcome, rest: outcome.rest ?? answer.answers, wish }
}

async function withoutAnswer<P extends Progress>(
  { chats, farewell, isOptional }: Script<P>,
  step: Question<P>,
  turn: Turn,
  progress: P,
  said: NoAnswer,
): Result<P> {
  if (said === 'givesUp' && (farewell || !isOptional)) return { next: 'end', says: await farewell?.(turn, progress) }
  const isUnread = said === 'unread'
  // Who need not answer is not asked again: what nobody understands is the step's, and may be everybody's.
  if (isOptional) {
    const isForStep = isUnread || said === 'unclear'
    return isForStep ? step.takes({ is: 'other', value: '' }, turn, { ...progress, isRepeated: false }) : undefined
  }
  // Who speaks of something else long after the question has gone on to that, and is not led back.
  if (said === 'elsewhere' && progress.isLate) chats.leaves(turn)
  // So late, "to chegando" need be no answer that he has mistyped.
  const isNoTry = said === 'notYet' || (said === 'unclear' && progress.isLate)
  if (said === 'elsewhere' || isNoTry || progress.isRepeated) return undefined
  if (isUnread && (hasRead(turn) || !step.isLasting)) leaveForNextTurn(turn, turn.heard)
  const says = (await step.again?.(turn, progress)) ?? progress.asked ?? ''
  return { next: { ...progress, isRepeated: true }, says, isRemark: true, isUnread }
}

/** Whether words may be meant for a question though an offer has come since: "10h" may, "sim" and "2" are the offer's. */
const mayStillAnswer = <P extends Progress>({ typedText }: Turn, step: Step<P>): step is Question<P> =>
  typeof step !== 'function' &&
  step.expects.form !== undefined &&
  entryIn(typedText) === undefined &&
  !yesOrNoIn(typedText)

/** Whether the customer had read the question when he wrote. */
const hasRead = (turn: Turn): boolean =>
  hasWaited(turn) || (turn.heard.at(-1)?.at ?? Infinity) > askedAt(turn) + READING_MS

/** Whether a step that reads the customer's messages itself may find there what it has asked for. */
function mayBeAnswer<P extends Progress>(
  script: Script<P>,
  { typedText, heard }: Turn,
  progress: P,
  isLate: boolean,
): boolean {
  const wanted = awaitedAt(script, progress)
  // A picture without a word answers no question: the model looks at it.
  if (wanted === 'text') return script.isOptional || typedText.trim() !== ''
  if (!isLate) return true
  return wanted === 'file' ? heard.some(({ msg }) => isShown(msg)) : mayBePassword(typedText)
}
