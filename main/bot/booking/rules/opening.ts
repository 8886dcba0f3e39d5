import type { Weekday, WeekdayHours } from '../../../../shared/settings.ts'
import { dayOf, hourOf, saoPauloToday } from './clock.ts'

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
  const { inicio, fim } = opening.hours[weekdayOf(start)]!
  if (isWithin(hourOf(start), inicio, fim)) return undefined
  return `O horário pedido está fora do expediente desse dia: ${inicio} às ${fim}. Informe outro horário!`
}

export function verificarSeEstaNoHorarioDePausa(start: string, { breaks }: Opening): string | undefined {
  const { inicio = '', fim = '' } = breaks[weekdayOf(start)] ?? {}
  if (!isWithin(hourOf(start), inicio, fim)) return undefined
  return `Estamos em pausa das ${inicio} até ${fim}. Por favor, escolha outro horário.`
}

const isWithin = (hour: string, from: string, to: string): boolean => isFrom(hour, from) && isFrom(to, hour)

/** Whether an hour is as late as another. An empty one is hour 0 without a minute, which no minute reaches. */
function isFrom(hour: string, other: string): boolean {
  const [hours, minutes] = hour.split(':').map(Number)
  const [otherHours, otherMinutes] = other.split(':').map(Number)
  return hours! > otherHours! || (hours === otherHours && minutes! >= otherMinutes!)
}
