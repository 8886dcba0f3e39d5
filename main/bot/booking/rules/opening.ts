import type { Weekday, WeekdayHours } from '../../../../shared/settings.ts'
import type { Slot } from '../types.ts'
import { criarDataISO, dayOf, hourOf, saoPauloToday } from './clock.ts'

// Why a day or an hour cannot be booked, as customers read it; nothing where it can. Only the start counts: an appointment
// may run into a break or past the end of the day.

/** When customers can come: as the owner has set it, or as Tavrel says of a member of staff. */
export interface Opening {
  /** Of the days on which the shop is open. */
  hours: Partial<Record<Weekday, WeekdayHours>>
  breaks: Partial<Record<Weekday, WeekdayHours>>
  holidays: string[]
}

export const weekdays: Weekday[] = ['domingo', 'segunda', 'terca', 'quarta', 'quinta', 'sexta', 'sabado']

const names: Record<Weekday, { one: string; all: string }> = {
  domingo: { one: 'Domingo', all: 'aos domingos' },
  segunda: { one: 'Segunda', all: 'às segundas' },
  terca: { one: 'Terça', all: 'às terças' },
  quarta: { one: 'Quarta', all: 'às quartas' },
  quinta: { one: 'Quinta', all: 'às quintas' },
  sexta: { one: 'Sexta', all: 'às sextas' },
  sabado: { one: 'Sábado', all: 'aos sábados' },
}

/** Of a day or a moment. */
const weekdayOf = (moment: string): Weekday => weekdays[new Date(dayOf(moment)).getUTCDay()]!

export function verificarDisponibilidadeData(day: string, { hours, holidays }: Opening): string | undefined {
  if (day < saoPauloToday()) {
    return 'Não é possível agendar para datas passadas. Informe uma nova data para prosseguirmos.'
  }
  if (holidays.includes(day)) return 'Essa data é um feriado. Escolha outra data.'
  const weekday = weekdayOf(day)
  if (hours[weekday]) return undefined
  const open = weekdays.flatMap((other, position) => (hours[other] ? `${position + 1} - ${names[other].one}` : []))
  return `Não atendemos ${names[weekday].all}. Dias disponíveis:\n${open.join('\n')}`
}

export function verificarDisponibilidadeDataHora(start: string, opening: Opening): string | undefined {
  if (Date.parse(start) < Date.now()) {
    return 'Não é possível agendar para datas/horários passados. Informe uma nova data para prosseguirmos.'
  }
  const closed = verificarDisponibilidadeData(dayOf(start), opening)
  if (closed) return closed
  const hours = opening.hours[weekdayOf(start)]!
  if (isWithin(start, hours)) return undefined
  return `O horário pedido está fora do expediente desse dia: ${hours.inicio} às ${hours.fim}. Informe outro horário!`
}

export function verificarSeEstaNoHorarioDePausa(start: string, { breaks }: Opening): string | undefined {
  const pause = breaks[weekdayOf(start)]
  if (!pause || !isWithin(start, pause)) return undefined
  return `Estamos em pausa das ${pause.inicio} até ${pause.fim}. Por favor, escolha outro horário.`
}

/** "Quais horários vocês têm?" */
export function weekShown({ hours }: Opening): string {
  const open = weekdays.flatMap(day => (hours[day] ? { day, ...hours[day] } : []))
  return `Atendemos nestes horários:\n${open.map(({ day, inicio, fim }) => `${names[day].one}: ${inicio} às ${fim}`).join('\n')}`
}

/** The same for a day that is open. */
export function hoursShown(day: string, { hours, breaks }: Opening): string {
  const { inicio, fim } = hours[weekdayOf(day)]!
  const pause = breaks[weekdayOf(day)]
  return `Atendemos das ${inicio} às ${fim}${pause ? `, com pausa das ${pause.inicio} às ${pause.fim}` : ''}.`
}

/** Where an appointment of this length fits in between those that an open day has. */
export function freeHours(day: string, length: string, taken: Slot[], opening: Opening): string[] {
  const slots: Slot[] = []
  let slot = criarDataISO(day, opening.hours[weekdayOf(day)]!.inicio, length)
  while (dayOf(slot.dataInicio) === day) {
    slots.push(slot)
    slot = criarDataISO(dayOf(slot.dataFim), hourOf(slot.dataFim), length)
  }
  // One may also begin when another ends.
  const ends = taken.filter(({ dataFim }) => dayOf(dataFim) === day).map(({ dataFim }) => hourOf(dataFim))
  const isFree = ({ dataInicio, dataFim }: Slot) =>
    taken.every(other => other.dataFim <= dataInicio || dataFim <= other.dataInicio) &&
    !verificarSeEstaNoHorarioDePausa(dataInicio, opening) &&
    !verificarDisponibilidadeDataHora(dataInicio, opening)
  const free = [...slots, ...ends.map(hour => criarDataISO(day, hour, length))].filter(isFree)
  return [...new Set(free.map(({ dataInicio }) => hourOf(dataInicio)))].toSorted()
}

const isWithin = (moment: string, { inicio, fim }: WeekdayHours): boolean =>
  inicio <= hourOf(moment) && hourOf(moment) <= fim
