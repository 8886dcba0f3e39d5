import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { inBackground } from '../../timing.ts'
import { askerOf, isPromised, isWithPerson, lastRead, leaveForNextTurn, saidAt, saysThanks } from '../chat/index.ts'
import { apologyFor, Declined, isTrouble } from '../llm/index.ts'
import { callStaff } from '../notices/index.ts'
import { hasWaited, type Turn, wasForPerson } from '../turn.ts'
import { textsOf } from './texts.ts'

/**
 * An apology is no answer: who has read one still waits for it, and gets it when the service is back. That may take hours, so
 * the staff hear of him. What he was asked before stays open. Who only says thanks waits for nothing.
 */
export async function apologise(turn: Turn, failure: unknown): Promise<void> {
  if (isWithPerson(turn, turn.since)) return
  const apology = apologyFor(turn.instanceId, failure, turn.text ? 'answer' : 'file')
  const isThanks = !hasWaited(turn) && saysThanks(turn, turn.text)
  if (isTrouble(failure) && !isThanks) {
    leaveForNextTurn(turn, turn.heard)
    if (hasWaited(turn)) return staysUnanswered(turn)
  }
  // An hour after he has found the shop with the owner's help, "houve um problema" would alarm him.
  if (wasForPerson(turn)) return turn.floor?.answer?.leaveToOwner()
  const isLeft = failure instanceof Declined && (await leaveToStaff(turn))
  const waits = !isThanks && !isLeft
  if (apology && waits && !hasJustRead(turn, apology)) await turn.say(apology, { isAnswer: false, asks: askerOf(turn) })
  else turn.floor?.answer?.leaveToOwner()
  if (waits) staysUnanswered(turn)
}

const PATIENCE_MS = 5 * MINUTE_MS

/** Many write several messages in a row, and need to read only once that there is a problem. */
const hasJustRead = (turn: Turn, text: string): boolean => lastRead(turn) === text && now() - saidAt(turn) < PATIENCE_MS

/** Has the staff hear of a customer who waits. Of who has waited before they know, and he reads no question once more. */
export function staysUnanswered(turn: Turn): void {
  if (hasWaited(turn)) turn.lastly = undefined
  else
    inBackground('A equipe não soube de quem ficou sem resposta', () =>
      callStaff(turn, textsOf(turn.instanceId).unanswered),
    )
}

/** Models decline to speak of violence, also with who needs help. False where no person hears of him either. */
async function leaveToStaff(turn: Turn): Promise<boolean> {
  const texts = textsOf(turn.instanceId)
  const isKnown = isPromised(turn)
  const owes = await callStaff(turn, texts.declined)
  if (owes && !isKnown) await turn.say(texts.leftToStaff, { owes, isNews: true })
  return owes
}
