import { now } from '../clock.ts'
import { booking } from './booking/index.ts'
import { registration } from './campaigns/index.ts'
import { answered, awaited, type ChatAddress, type Heard, isWithPerson, saidAt } from './chat/index.ts'
import { dialogueAnswer, plainAnswer, repeatQuestion } from './dialogue/index.ts'
import { flowGate } from './flows/index.ts'
import { imageCommand } from './images/index.ts'
import { additions, intents } from './intents/index.ts'
import { hearAgain } from './media/index.ts'
import { wordsForStaff } from './notices/index.ts'
import { grade, rating } from './rating/index.ts'
import { neverTires, repeatsItself, reply } from './reply/index.ts'
import { type Chat, chat, inSilence } from './sending/index.ts'
import { fileTriggers } from './triggers/index.ts'
import { contentOf, type Stage, type Taken, type Turn, turnOf } from './turn.ts'

/**
 * The first one that takes the turn ends it. The dialogue that the chat is in hears it early: at once what needs no model, and
 * the rest behind the word that ends the reminders.
 */
const stages: (Stage | WishStage<unknown>)[] = [plainAnswer, dialogueAnswer, booking, flowGate, reply]

/** What a customer can still tell the application while a person looks after his chat. */
const stagesBesidePerson: Stage[] = [registration, wordsForStaff, funnelExit, dialogueAnswer, additions]

/** What counts also where nobody was there to answer it. */
const stagesInAbsence: Stage[] = [wordsForStaff, funnelExit, grade]

/** What a chat wants answered. */
interface Unanswered extends ChatAddress {
  /** What it has written since its last turn: one message at least, oldest first. */
  heard: Heard[]
  /** Whether every stage but the reply has left it alone. */
  isForModel?: boolean
}

/** The latest turn of each chat, while it is being answered. */
const processingStates = new WorkMap<Unanswered>()

export const isAnswering = (chat: ChatAddress): boolean => processingStates.has(chat)

/** Every turn that is under way: a chat's next one may begin while an answer still waits for the line. */
const turns = new Set<Unanswered>()

/** Whether one of an account's turns is in a stage that may act: it is over, or the model's, before long. */
export const isInStage = (instanceId: string): boolean =>
  [...turns].some(unanswered => unanswered.instanceId === instanceId && !unanswered.isForModel)

/** Answers a chat from its place among its answers; `afterwards` is called as soon as its next turn may begin. */
export async function processMessage(unanswered: Unanswered, floor: Floor, afterwards: () => void): Promise<void> {
  const { instanceId, chatId } = unanswered
  const ends = () => {
    // A newer turn may be at work by then.
    if (processingStates.get(unanswered) !== unanswered) return
    processingStates.delete(unanswered)
    afterwards()
  }
  processingStates.set(unanswered, unanswered)
  turns.add(unanswered)
  try {
    await runStages(turn)
  } finally {
    await repeatQuestion(turn)
  }
  if (saidAt(turn) >= begunAt) answered(turn)
}

async function runStages(turn: Turn): Promise<void> {
  let wishes: Map<unknown, Promise<unknown>> | undefined
  for (const stage of stages) {
    if (typeof stage === 'function') {
      const taken = stage(turn)
      // Most know at once that they have nothing to do.
      if (taken && (await taken)) return
      continue
    }
    wishes ??= wishesIn(turn)
    const wish = await wishes.get(stage)
    if (wish !== undefined && (await stage.takes(turn, wish))) return
  }
}

/** Leads a turn through the stages until one takes it. */
async function answer(turn: Turn, begins: (stage: Stage) => void): Promise<void> {
  for (const [place, stage] of stages.entries()) {
    turn.chatId = knownAs(turn.chatId)
    begins(stage)
    if (stage.readsAhead) for (const { readsAhead } of stages.slice(place)) readsAhead?.(turn)
    const taking = stage(turn)
    // Most know at once that they have nothing to do.
    if (taking && (await taking)) break
  }
  await turn.lastly?.()
}

const findsNothing = (error: unknown): undefined =>
  console.error('❌ Ninguém sabe o que o cliente quer:', error) as undefined

/** What counts also where nobody answers; none of it says anything. */
const alwaysHeard: Stage[] = [silentExit, silentGrade]

/** Hears a message that gets no answer. */
export async function listen(chat: ChatAddress, message: Heard): Promise<void> {
  const turn = turnOf(chat, [message])
  for (const hears of alwaysHeard) if (await hears(turn)) return
}
