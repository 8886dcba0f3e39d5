import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { after, inBackground } from '../../timing.ts'
import { askedAt, isWithPerson, latestWords, silentSince } from '../chat/index.ts'
import type { Outcome } from '../dialogue/index.ts'
import { type Chat, chat } from '../sending/index.ts'
import { silentTurn, type Turn } from '../turn.ts'
import { givesUpIn } from '../words/index.ts'
import { agendamento, leftOpen, PATIENCE_MS, visitOf } from './booking.ts'
import { bookings } from './records.ts'
import { leaves } from './road/leaving.ts'
import type { Booking } from './types.ts'

/**
 * Does what would have come of a customer's silence while the application was closed: who has read that he is booked without
 * an answer believes it, and of who could not cancel the staff hears.
 */
export function startBookings(instanceId: string): () => void {
  // What customers have written meanwhile arrives first, and may answer the question.
  const timer = after(MINUTE_MS, () => {
    const open = bookings
      .allLatest(instanceId)
      .filter(([, { etapa, isUnreached, seemsEnough }]) => etapa === 'observacao' || isUnreached || seemsEnough)
    for (const [chatId, booking] of open) {
      inBackground(`O agendamento de ${chatId} ficou em aberto`, () => goesOn(chat(instanceId, chatId), booking))
    }
  })
  return () => timer.cancel()
}

async function goesOn(to: Chat, booking: Booking): Promise<void> {
  const record = settings.get(to.instanceId)!
  if (bookings.has(to)) return
  if (isWithPerson(to) || !record.AGENDAMENTO_FLAG) return bookings.delete(to)
  const turn = silentTurn(to, booking.chatName)
  const outcome = await outcomeOf(turn, booking)
  if (outcome) await agendamento.begins(turn, outcome)
}

/** Who has written something else meanwhile than that he gives up is asked the last question again. */
async function outcomeOf(turn: Turn, booking: Booking): Promise<Outcome<Booking> | undefined> {
  const since = askedAt(turn)
  const isSilent = silentSince(turn) < since
  if (isSilent && now() - since > PATIENCE_MS) return leftOpen(turn, booking)
  if (booking.etapa !== 'observacao') return undefined
  const givesUp = latestWords(turn).some(
    ({ by, words, isEarlier }) => by === 'customer' && !isEarlier && givesUpIn(words),
  )
  return givesUp ? leaves(visitOf(turn, booking)) : { next: booking, says: booking.asked }
}
