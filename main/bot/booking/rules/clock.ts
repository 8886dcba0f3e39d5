import { HOUR_MS, MINUTE_MS } from '../../../../shared/units.ts'
import { settings } from '../../../state.ts'

/** An instant in the digits of São Paulo's clock, which is three hours behind UTC all year: "2025-03-25T14:00:00.000". */
const inSaoPaulo = (instant: number): string => new Date(instant - 3 * HOUR_MS).toISOString().slice(0, -1)

/** "YYYY-MM-DD" */
export const saoPauloToday = (): string => inSaoPaulo(Date.now()).slice(0, 10)

/** An appointment's start as customers read it, "DD/MM/YYYY HH:MM"; empty for a whole day. */
export function shownStart(iso: string): string {
  if (!iso.includes('T')) return ''
  const [year, month, day, hour, minute] = inSaoPaulo(Date.parse(iso)).split(/\D/)
  return `${day}/${month}/${year} ${hour}:${minute}`
}

/** A day "YYYY-MM-DD" as people say it: "quinta-feira, 5 de março de 2026". */
export const dayInWords = (day: string, language = 'pt'): string =>
  new Intl.DateTimeFormat(language, { dateStyle: 'full', timeZone: 'UTC' }).format(Date.parse(day))

/**
 * Start and end of a booking in São Paulo's time, whatever the computer's zone. The date is "DD/MM/YYYY" or "YYYY-MM-DD";
 * raises for one that is neither, and for a time that is none.
 */
export function criarDataISO(date: string, time: string, instanceId: string): { dataInicio: string; dataFim: string } {
  const [year, month, day] = date.includes('/') ? date.split('/').reverse() : date.split('-')
  if (!day) throw new Error(`Formato de data inválido: ${date}. Use dd/mm/yyyy ou yyyy-mm-dd.`)
  const start = Date.parse(`${year}-${month!.padStart(2, '0')}-${day.padStart(2, '0')}T${time}:00-03:00`)
  // A length of nothing is what an emptied field leaves behind, and no calendar takes such an appointment.
  const length = minutesOf(settings.get(instanceId)!.DURACAO_AGENDAMENTO) * MINUTE_MS || HOUR_MS
  return { dataInicio: `${inSaoPaulo(start)}-03:00`, dataFim: `${inSaoPaulo(start + length)}-03:00` }
}

/** Times "HH:MM" after one another. The hours go on after 24, as Tavrel expects them. */
export function adicionarMinutos(time: string, duration: string): string {
  const minutes = minutesOf(time) + minutesOf(duration)
  return [Math.floor(minutes / 60), minutes % 60].map(part => String(part).padStart(2, '0')).join(':')
}

function minutesOf(time: string): number {
  const [hours, minutes] = time.split(':').map(Number)
  return minutes === undefined ? 0 : hours! * 60 + minutes
}
