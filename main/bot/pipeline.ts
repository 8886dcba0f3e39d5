import { now } from '../clock.ts'
import { billing } from './billing/index.ts'
import { booking } from './booking/index.ts'
import { registration } from './campaigns/index.ts'
import { type ChatAddress, createQueues, type Floor, type Heard, knownAs, WorkMap } from './chat/index.ts'
import { dialogueAnswer, passwordAnswer } from './dialogue/index.ts'
import { flowGate } from './flows/index.ts'
import { funnelEntry, funnelExit } from './followup/index.ts'
import { imageCommand } from './images/index.ts'
import { additions, forgotten, intents } from './intents/index.ts'
import { hearAgain } from './media/index.ts'
import { wordsForStaff } from './notices/index.ts'
import { grade, rating } from './rating/index.ts'
import { neverTires, repeatsItself, reply } from './reply/index.ts'
import { type Chat, chat, inSilence } from './sending/index.ts'
import { fileTriggers } from './triggers/index.ts'
import { contentOf, type Stage, type Taken, type Turn, turnOf } from './turn.ts'
import { otherWishes } from './wishes.ts'

/**
 * The first stage that takes the turn ends it; one that sees to a single wish leaves the others to the next. Words that
 * always count come first, then the dialogue whose question the customer read last, then what he may want besides.
 */
export const stages: Stage[] = [
  registration,
  passwordAnswer,
  wordsForStaff,
  funnelExit,
  neverTires,
  dialogueAnswer,
  rating,
  repeatsItself,
  imageCommand,
  billing,
  intents,
  booking,
  funnelEntry,
  fileTriggers,
  flowGate,
  reply,
]

/** What a customer can still tell the application while a person looks after his chat. */
const stagesBesidePerson: Stage[] = [registration, wordsForStaff, funnelExit, dialogueAnswer, additions, forgotten]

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
    const to = chat(instanceId, chatId, now(), floor)
    const turn = turnOf(to, unanswered.heard, ends)
    if (turn.heard.some(({ isUnheard }) => isUnheard)) {
      const heard = await Promise.all(turn.heard.map(message => hearAgain(turn, message)))
      Object.assign(turn, contentOf(heard))
    }
    await answer(turn, stage => {
      unanswered.isForModel = stage === reply
    })
  } finally {
    ends()
    turns.delete(unanswered)
  }
}

const MOST_PARTS = 4

/** Leads a turn through the stages until nothing in it is left to answer. */
async function answer(turn: Turn, begins: (stage: Stage) => void): Promise<void> {
  const parts = [turn]
  for (let place = 0; place < stages.length; place++) {
    const stage = stages[place]!
    const part = parts.at(-1)!
    part.chatId = knownAs(part.chatId)
    begins(stage)
    if (stage.readsAhead) for (const { readsAhead } of stages.slice(place)) readsAhead?.(part)
    const taking = stage(part)
    // Most know at once that they have nothing to do.
    const wish = taking && (await taking)
    if (!wish) continue
    const others = wish !== true && (await otherWishes(part, wish))
    if (!others) break
    // His next turn begins when he has read what he is asked in this one.
    parts.push({ ...part, ...contentOf(others), lastly: undefined, ends() {} })
    // Many ask for two or three files at once.
    if (stage === fileTriggers && parts.length < MOST_PARTS) place--
  }
  for (const { lastly } of parts) await lastly?.()
}

const inOrder = createQueues()

/** Hears what a customer writes to the person who looks after his chat; the assistant itself stays silent. */
export const listen = (unanswered: Unanswered): Promise<boolean> =>
  hear(unanswered, chat(unanswered.instanceId, unanswered.chatId), stagesBesidePerson)

/**
 * Hears what a customer wrote while the application was closed; true when that is seen to. Anything else is the owner's,
 * whose phone shows it as unread.
 */
export const hearLate = (unanswered: Unanswered): Promise<boolean> =>
  hear(unanswered, inSilence(chat(unanswered.instanceId, unanswered.chatId)), stagesInAbsence)

const hear = (unanswered: Unanswered, to: Chat, stages: Stage[]): Promise<boolean> =>
  inOrder(unanswered, async () => {
    const turn = turnOf(to, unanswered.heard)
    let wish: Taken = false
    for (const stage of stages) wish ||= await stage(turn)
    await turn.lastly?.()
    return Boolean(wish)
  })
