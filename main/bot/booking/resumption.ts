import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { after, inBackground } from '../../timing.ts'
import { isWithPerson, latestWords, silentSince } from '../chat/index.ts'
import type { Outcome } from '../dialogue/index.ts'
import { type Chat, chat } from '../sending/index.ts'
import { silentTurn, type Turn } from '../turn.ts'
import { givesUpIn } from '../util/index.ts'
import { agendamento, PATIENCE_MS, visitOf, whenLeftOpen } from './booking.ts'
import { allPromised } from './promised.ts'
import { bookings } from './records.ts'
import { leaves } from './road/leaving.ts'
import type { Booking } from './types.ts'

/** Keeps what the last question had promised when the application was closed. */
export function startBookings(instanceId: string): () => void {
  const open = allPromised(instanceId)
  // What customers have written meanwhile arrives first.
  const timer = after(MINUTE_MS, () => {
    for (const [chatId, { at, booking }] of open) {
      inBackground(`O agendamento de ${chatId} ficou em aberto`, () => goesOn(chat(instanceId, chatId), booking, at))
    }
  })
  return () => timer.cancel()
}

async function goesOn(to: Chat, booking: Booking, askedAt: number): Promise<void> {
  const record = settings.get(to.instanceId)!
  if (bookings.has(to)) return
  if (isWithPerson(to) || !record.AGENDAMENTO_FLAG) return bookings.delete(to)
  const turn = silentTurn(to, booking.chatName)
  await agendamento.begins(turn, await outcomeSince(askedAt, turn, booking))
}

/** Who has written something else meanwhile than that he gives up is asked again. */
async function outcomeSince(askedAt: number, turn: Turn, booking: Booking): Promise<Outcome<Booking>> {
  const isSilent = silentSince(turn) < askedAt
  if (isSilent && now() - askedAt > PATIENCE_MS) return whenLeftOpen(turn, booking)
  const givesUp = latestWords(turn).some(({ by, words }) => by === 'customer' && givesUpIn(words))
  return givesUp ? leaves(visitOf(turn, booking)) : { next: booking, says: booking.asked }
}
