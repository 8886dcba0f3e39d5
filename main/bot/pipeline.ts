import { now } from '../clock.ts'
import {
  answered,
  awaited,
  type ChatAddress,
  type Heard,
  hasMessages,
  isWithPerson,
  saidAt,
  silentSince,
} from './chat/index.ts'
import { dialogueAnswer, plainAnswer, repeatQuestion } from './dialogue/index.ts'
import { flowGate } from './flows/index.ts'
import { imageCommand } from './images/index.ts'
import { intents } from './intents/index.ts'
import { reply } from './reply/index.ts'
import { fileTriggers } from './triggers/index.ts'
import { type Stage, type Turn, turnOf, type WishStage } from './turn.ts'

/**
 * The first one that takes the turn ends it. Behind the word that begins a registration comes the dialogue that the chat is in,
 * as far as it needs no model, then the word that ends the reminders.
 */
const stages: (Stage | WishStage<unknown>)[] = [
  plainAnswer,
  dialogueAnswer,
  imageCommand,
  billing,
  intents,
  fileTriggers,
  flowGate,
  reply,
]

/** Answers a turn. What fails leaves the customer waiting. */
export async function processMessage(turn: Turn): Promise<void> {
  const isLeftOver = turn.heard.some(({ isPassword }) => isPassword) && awaited(turn) !== 'password'
  // A password that no question waits for any more reaches nobody.
  if (isWithPerson(turn) || isLeftOver) return
  const begunAt = now()
  try {
    await runStages(turn)
  } finally {
    await repeatQuestion(turn)
  }
  // What came meanwhile still waits.
  if (saidAt(turn) >= begunAt) answered(turn, hasMessages(turn) ? silentSince(turn) : 0)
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

/** Has the models look for all wishes at the same time, so that the customer waits for one. */
function wishesIn(turn: Turn): Map<unknown, Promise<unknown>> {
  const looking = stages.filter(stage => typeof stage === 'object').filter(({ isOn }) => isOn(turn.settings))
  return new Map(looking.map(stage => [stage, stage.reads(turn).catch(findsNothing)]))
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
