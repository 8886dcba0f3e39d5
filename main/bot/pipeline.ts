import { now } from '../clock.ts'
import { billing } from './billing/index.ts'
import { booking } from './booking/index.ts'
import { registration } from './campaigns/index.ts'
import { answered, awaited, type ChatAddress, type Heard, isWithPerson, saidAt } from './chat/index.ts'
import { dialogueAnswer, plainAnswer, repeatQuestion } from './dialogue/index.ts'
import { flowGate } from './flows/index.ts'
import { funnelEntry, funnelExit, silentExit } from './followup/index.ts'
import { imageCommand } from './images/index.ts'
import { intents } from './intents/index.ts'
import { rating, silentGrade } from './rating/index.ts'
import { reply } from './reply/index.ts'
import { fileTriggers } from './triggers/index.ts'
import { type Stage, type Turn, turnOf, type WishStage } from './turn.ts'

/**
 * The first stage that takes the turn ends it. The dialogue that the chat is in hears it twice: at once for an answer
 * that needs no model, and for any other behind the word that ends the reminders.
 */
const stages: (Stage | WishStage<unknown>)[] = [
  registration,
  plainAnswer,
  funnelExit,
  dialogueAnswer,
  rating,
  imageCommand,
  billing,
  intents,
  booking,
  funnelEntry,
  fileTriggers,
  flowGate,
  reply,
]

/** Answers a turn. After a failure the customer goes on waiting. */
export async function processMessage(turn: Turn): Promise<void> {
  // A password that no question waits for any more reaches nobody.
  const isLostPassword = turn.heard.some(({ isPassword }) => isPassword) && awaited(turn) !== 'password'
  if (isWithPerson(turn) || isLostPassword) return
  const begunAt = now()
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

/** Has the models look for all wishes at the same time, so that the customer waits for one. */
function wishesIn(turn: Turn): Map<unknown, Promise<unknown>> {
  const looking = stages.filter(stage => typeof stage === 'object').filter(({ isOn }) => isOn(turn.settings))
  const readBy = (stage: WishStage<unknown>) =>
    stage.reads(turn).catch(error => console.error('❌ Ninguém sabe o que o cliente quer:', error))
  return new Map(looking.map(stage => [stage, readBy(stage)]))
}

/** These stages also hear a message that nobody answers, and say nothing. */
const silentStages: Stage[] = [silentExit, silentGrade]

/** Hears a message that gets no answer. */
export async function listen(chat: ChatAddress, message: Heard): Promise<void> {
  const turn = turnOf(chat, [message])
  for (const stage of silentStages) if (await stage(turn)) return
}
