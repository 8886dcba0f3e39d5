import { expectCustomer } from '../../chat/index.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { callStaff } from '../../notices/index.ts'
import { holdsYes, plainWords, yesOrNoIn } from '../../words/index.ts'
import { timesKnown } from '../answers.ts'
import type { BookingQuestion, BookingStep, Visit } from '../calendar.ts'
import { shownDay } from '../rules/dates.ts'
import { staffTextsOf } from '../texts/index.ts'
import type { Appointment, Booking } from '../types.ts'
import { titled, worded } from '../wording.ts'
import { agreed, asksToCancel, verbs } from './choice.ts'
import { asksHour, chosenIn } from './hours.ts'
import { leaves } from './leaving.ts'
import { expectAt, lists, type Purpose } from './list.ts'
import { endsPause } from './pause.ts'
import { slotIn, slotRefusal } from './refusal.ts'
import { isGone, isThen, settled } from './settling.ts'
import { asksToMove, changes, otherTime } from './slot.ts'
import { tellOfCancelling, tellOfMove } from './staff.ts'

interface Change {
  purpose: Purpose
  /** What is asked, for the model. */
  tells: string
  /** Whether words leave open what the customer wants. */
  isDoubtful?: (words: string) => boolean
  question: (visit: Visit, chosen: Appointment) => Promise<string>
  /** What stands in the way of it, if anything, when the customer answers hours later. */
  refusal?: (visit: Visit) => Promise<Outcome<Booking> | undefined>
  does: BookingStep
}

const OTHER = 'TROCA'

/** "Não, é o outro": what moves there is to come at the time that he has named. */
async function choosesAnew({ booking, ...visit }: Visit, purpose: Purpose): Promise<Outcome<Booking>> {
  const { agendamentosGeral, data, escolhasUsuarios, hora } = booking
  const quando = hora ? `${shownDay(data)} ${hora}` : undefined
  const outcome = await lists({ ...visit, booking: { ...booking, quando } }, purpose)
  const isOneOfTwo = agendamentosGeral.length === 2
  return { ...outcome, rest: isOneOfTwo ? String(3 - escolhasUsuarios!) : visit.turn.typedText }
}

/** Has the customer confirm what changes an appointment; only a plain yes does. */
const confirmation = ({ purpose, tells, isDoubtful, question, refusal, does }: Change): BookingQuestion => ({
  isLasting: true,
  expects: {
    tells: booking => `${tells}. ${timesKnown(booking)}`,
    plain: words => agreed(words, purpose) ?? (isDoubtful?.(words) ? words : undefined),
    form: 'SIM ou NÃO',
    // Many find another time after all.
    or: { ...changes, [OTHER]: `ele quer ${purpose} outro agendamento dele, e não esse` },
  },
  async takes(visit, answer) {
    const { booking } = visit
    if (answer.value === OTHER) return choosesAnew(visit, purpose)
    if (answer.is === 'other') return otherTime(visit, answer)
    const decision = answer.is === 'value' ? yesOrNoIn(answer.value) : answer.is
    if (decision === 'no') return leaves(visit)
    // A model may read a yes into anything, and be talked into it.
    const isYes = decision === 'yes' && holdsYes(visit.turn.typedText.replace(verbs[purpose], 'sim'))
    if (!isYes) return { next: booking, says: booking.asked }
    const chosen = chosenIn(booking)
    if (!chosen) return { next: 'end', says: await worded(visit, 'choiceGone') }
    const changed = answer.isLate && ((await changeOf(visit, chosen, question)) ?? (await refusal?.(visit)))
    return changed || does(visit)
  },
})

/** Looks whether an appointment still stands as the customer has read it; if not, he hears that, or is asked again. */
async function changeOf(
  visit: Visit,
  chosen: Appointment,
  question: Change['question'],
): Promise<Outcome<Booking> | undefined> {
  const { booking, calendar } = visit
  const now = (await calendar.appointmentsOf(visit))?.find(({ id }) => id === chosen.id)
  // One that has ended meanwhile is no longer listed: many move what they have missed.
  if (!now && Date.parse(chosen.start ?? '') < Date.now()) return undefined
  if (!now) return { next: 'end', says: await worded(visit, 'choiceGone') }
  if (now.start === chosen.start) return undefined
  const next: Booking = { ...booking, agendamentosGeral: [now], escolhasUsuarios: 1 }
  return { next, says: await question(visit, now) }
}

export const cancel = confirmation({
  purpose: 'cancelar',
  tells: 'se o agendamento deve mesmo ser cancelado',
  // It may be the appointment that he no longer wants.
  isDoubtful: words => /^(eu )?(ja )?(desisti|nao quero mais)$/.test(plainWords(words)),
  question: asksToCancel,
  does: settled(cancels, isGone),
})

async function cancels(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const appointment = chosenIn(booking)!
  const result = await calendar.cancels(visit, appointment)
  if (result === 'refused') return { next: 'end', says: await worded(visit, 'notCancelled') }
  endsPause(turn.chatId)
  const others = booking.agendamentosGeral.filter(({ id }) => id !== appointment.id)
  expectAt(turn, others)
  if (result === 'unsure') {
    const owes = await callStaff(turn, staffTextsOf(turn.instanceId).stillShown(titled(visit, appointment)))
    return { next: 'end', says: await worded(visit, owes ? 'doubtful' : 'doubtfulAlone'), owes }
  }
  tellOfCancelling(visit, appointment)
  return { next: 'end', says: await worded(visit, 'cancelled') }
}

export const move = confirmation({
  purpose: 'remarcar',
  tells: 'se o agendamento deve mesmo mudar para esse horário',
  question: asksToMove,
  refusal: slotRefusal,
  does: settled(moves, isThen),
})

async function moves(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const slot = slotIn(visit)
  const result = await calendar.moves(visit, chosenIn(booking)!, slot)
  if (result === 'moved') {
    expectCustomer(turn, Date.parse(slot.dataFim))
    tellOfMove(visit)
    return { next: 'end', says: await worded(visit, 'moved') }
  }
  if (result === 'taken') return asksHour(visit, 'taken', booking.hora)
  const next: Booking | 'end' = result === 'kept' ? { ...booking, agendamentosGeral: [] } : 'end'
  return { next, says: await worded(visit, 'notMoved') }
}
