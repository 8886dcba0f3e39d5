import { leadTimes } from '../../../../shared/limits.ts'
import { MINUTE_MS } from '../../../../shared/units.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { spokenLanguage } from '../../util/index.ts'
import type { Colleague, Visit } from '../calendar.ts'
import type { Line } from '../prompts.ts'
import { criarDataISO, hourOf } from '../rules/clock.ts'
import { isInTime, limitInWords } from '../rules/limits.ts'
import { hoursShown, verificarDisponibilidadeDataHora, verificarSeEstaNoHorarioDePausa } from '../rules/opening.ts'
import type { Appointment, Booking, Etapa } from '../types.ts'
import { noted, worded } from '../wording.ts'

/** The appointment that the customer wants to move or to cancel. */
export const chosenIn = ({ agendamentosGeral, escolhasUsuarios = 0 }: Booking): Appointment | undefined =>
  agendamentosGeral[escolhasUsuarios - 1]

/**
 * How long the appointment takes: "01:30", or "00:90". One that moves takes as long as before, such as the three hours that a
 * hairdresser has entered.
 */
export function lengthOf({ booking, settings }: Visit): string {
  const { start = '', end = '' } = chosenIn(booking) ?? {}
  const minutes = (Date.parse(end) - Date.parse(start)) / MINUTE_MS
  return minutes > 0 ? `00:${minutes}` : settings.DURACAO_AGENDAMENTO
}

/** Where a customer names the day and the hour, for a new appointment or for one that moves. */
export const stagesOf = ({ escolhasUsuarios }: Booking): { day: Etapa; hour: Etapa } =>
  escolhasUsuarios ? { day: 'remarcar-data', hour: 'remarcar-hora' } : { day: 'data', hour: 'hora' }

/** The starts that the customer's day has left. Tavrel's may lie in a break, or on a holiday. */
async function startsLeft(visit: Visit): Promise<string[] | undefined> {
  const { booking, calendar, texts } = visit
  const opening = calendar.openingFor(visit)
  const isOpen = (start: string) =>
    !verificarSeEstaNoHorarioDePausa(start, opening, texts) && !verificarDisponibilidadeDataHora(start, opening, texts)
  const starts = (await calendar.hoursLeft(visit))?.map(hora => criarDataISO(booking.data, hora, '').dataInicio)
  return starts?.filter(isOpen)
}

/** The hours of those that are far enough away. */
const hoursOf = (starts: string[], { settings }: Visit): string[] =>
  starts.filter(start => isInTime(start, settings)).map(hourOf)

/** Has the customer choose an hour of his day, and says which there are; where none is left, another day. */
export async function asksHour(visit: Visit, ...question: Line): Promise<Outcome<Booking>> {
  const { booking, calendar, texts } = visit
  const { day, hour } = stagesOf(booking)
  const starts = await startsLeft(visit)
  const left = starts && hoursOf(starts, visit)
  if (left?.length === 0) {
    const refusal = await (starts?.length ? tooSoon(visit) : worded(visit, 'full'))
    return { next: { ...booking, etapa: day }, says: await refusedBy(visit, refusal) }
  }
  const hours = left ? texts.freeHours(left.join(', ')) : hoursShown(booking.data, calendar.openingFor(visit), texts)
  const [says, others] = await Promise.all([
    worded(visit, ...question),
    question[0] === 'taken' && colleaguesFree(visit, booking.hora),
  ])
  const understood = `${noted(visit, booking.data)}\n${hours}`
  return { next: { ...booking, etapa: hour }, says: [understood, says, others].filter(Boolean).join('\n\n') }
}

/** Says how far ahead appointments are booked at least. */
export function tooSoon(visit: Visit): Promise<string> {
  const label = visit.settings.TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO
  return worded(visit, 'tooSoon', limitInWords(leadTimes, label, spokenLanguage(visit.turn.instanceId)))
}

/** A refusal that may hold only for the person whom the customer has chosen: he reads who that is, and who else has time. */
export const refusedBy = async (visit: Visit, refusal: string, hour?: string): Promise<string> =>
  [noted(visit), refusal, await colleaguesFree(visit, hour)].filter(Boolean).join('\n\n')

/** Says who else can be booked on the customer's day, or at an hour of it. */
async function colleaguesFree(visit: Visit, hour?: string): Promise<string | undefined> {
  const { booking, calendar, texts, turn } = visit
  const colleagues = calendar.colleaguesOf(booking)
  const left = await Promise.all(colleagues.map(({ booking }) => startsLeft({ ...visit, booking })))
  const free = colleagues.filter((_, place) => {
    const hours = hoursOf(left[place] ?? [], visit)
    return hour ? hours.includes(hour) : hours.length > 0
  })
  return free.length > 0 ? texts.colleaguesFree(namesOf(free, turn.instanceId), hour) : undefined
}

/** "Bia ou Caio" */
export const namesOf = (colleagues: Colleague[], instanceId: string): string =>
  new Intl.ListFormat(spokenLanguage(instanceId), { type: 'disjunction' }).format(colleagues.map(({ name }) => name))
