import type { Answer, Outcome } from '../../dialogue/index.ts'
import { entryCalled, personMentioned, wishFrom } from '../answers.ts'
import type { Colleague, Visit } from '../calendar.ts'
import type { Booking } from '../types.ts'
import { namesOf } from './hours.ts'
import { asksDay, takesDay } from './slot.ts'

// At any question of a new appointment the customer may prefer to be served by somebody else: "e com a Bia?"

/** The word that stands for such a wish. */
export const COLLEAGUE = 'COLEGA'

/** What a model has to know to find one in his words. */
export const colleagueAsked = (colleagues: Colleague[]): Record<string, string> =>
  colleagues.length === 0
    ? {}
    : {
        [COLLEAGUE]: `ele quer ser atendido por outro profissional: ${colleagues.map(({ name }) => name).join(', ')} (depois da palavra, o nome, e a data DD/MM/AAAA e o horário HH:mm, se ele os diz)`,
      }

/** Whether a name alone says it. Where the customer is asked for his own, it may be that. */
export const isColleague = (colleagues: Colleague[], words: string, { etapa }: Booking): boolean =>
  (etapa === 'data' || etapa === 'hora') && entryCalled(colleagues, words) !== undefined

/** Goes on with the colleague whom the customer has named, on the day and at the hour that he wants. */
export async function changesColleague(visit: Visit, { rest }: Answer): Promise<Outcome<Booking>> {
  const { booking, calendar, texts, turn } = visit
  const said = rest ?? turn.typedText
  const colleagues = calendar.colleaguesOf(booking)
  const [only, ...others] = colleagues
  const chosen = personMentioned(colleagues, said) ?? (others.length === 0 ? only : undefined)
  const { day = booking.data, hour = booking.hora } = wishFrom(said)
  if (!chosen) {
    const next: Booking = { ...booking, etapa: booking.data ? 'hora' : 'data' }
    return { next, says: texts.whichColleague(namesOf(colleagues, turn.instanceId)) }
  }
  // Of the day that he named at first nothing could be made.
  const asking: Visit = { ...visit, booking: { ...chosen.booking, pedido: '' } }
  return day ? takesDay(asking, day, hour) : asksDay(asking, 'askDate')
}
