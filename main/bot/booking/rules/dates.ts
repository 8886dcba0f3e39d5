import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../shared/units.ts'
import { plainWords } from '../../words/index.ts'
import { dayOf, hourOf, momentOf, saoPauloToday } from './clock.ts'

// Days and hours as people write and read them.

/** The day that "DD/MM/YYYY" names, if there is one. */
export function transformarDataEmYMD(date: string): string | undefined {
  if (!/^\d{2}\/\d{2}\/\d{4}$/.test(date)) return undefined
  const day = date.split('/').reverse().join('-')
  // The 31st of April would be read as the 1st of May.
  return new Date(day).toJSON()?.startsWith(day) ? day : undefined
}

/** The first date "DD/MM/YYYY" in a text, whether or not it exists. */
export const extrairDataDaMensagem = (text: string): string | undefined => text.match(/\d{2}\/\d{2}\/\d{4}/)?.[0]

/** Whether a text is an hour, as "HH:MM". */
export const validarHora = (text: string): boolean => /^([01]\d|2[0-3]):[0-5]\d$/.test(text)

/** "05/03/2026" */
export const shownDay = (day: string): string => day.split('-').reverse().join('/')

/** "05/03/2026 14:00" */
export const shown = (moment: string): string => `${shownDay(dayOf(moment))} ${hourOf(moment)}`

/** An example that nobody has to wait for. */
export const tomorrow = (): string => shownDay(dayOf(momentOf(Date.now() + DAY_MS)))

/** "quinta-feira, 5 de março de 2026" */
export const dayInWords = (day: string, language = 'pt'): string =>
  new Intl.DateTimeFormat(language, { dateStyle: 'full', timeZone: 'UTC' }).format(Date.parse(day))

const units = [
  ['day', DAY_MS],
  ['hour', HOUR_MS],
  ['minute', MINUTE_MS],
] as const

/** "7 dias" */
export function spanInWords(milliseconds: number, language: string): string {
  const [unit, length] = units.find(([, length]) => milliseconds % length === 0) ?? units[2]
  return new Intl.NumberFormat(language, { style: 'unit', unit, unitDisplay: 'long' }).format(milliseconds / length)
}

/** Who says "às 6" to a shop that opens later means the evening. */
export const USUALLY_OPENS = 7

const typed =
  /^(?<day>(?:dia|día|on) )?(?:(?<date>\d{1,2})\/(?<month>\d{1,2})(?:\/(?<year>\d{4}))?)?[\s,]*(?<at>(?:[àa]s|at|a las?) )?(?:(?<hour>\d{1,2})(?:[:h.](?<minutes>[0-5]\d))? ?(?<unit>h|hs|hrs|horas)?(?<half>[ap]\.? ?m)?)?\.?$/i

/**
 * The day and the hour as people type them in figures, in full: "14/1 às 15h" is "14/01/2027 15:00". Before the shop opens
 * it is afternoon, unless somebody writes "03:00".
 */
export function timeTyped(
  text: string,
  isAboutHour: boolean,
  { isEnglish, opens = USUALLY_OPENS }: { isEnglish?: boolean; opens?: number } = {},
): string | undefined {
  const { day, date, month, year, at, hour, minutes, unit, half } = typed.exec(text.trim())?.groups ?? {}
  // "08.01" is a day to a German.
  if (!isAboutHour && /^\d+\.(0[1-9]|1[0-2])\.?$/.test(text.trim())) return undefined
  const isHour = minutes || unit || half || at || (isAboutHour && !day && !date)
  if (!(date || hour) || (hour && !isHour)) return undefined
  const parts = [
    date && dateIn(date, month!, year, isEnglish),
    hour && `${twoDigits(hourIn(hour, opens, half))}:${minutes ?? '00'}`,
  ]
  return parts.filter(Boolean).join(' ')
}

const weekdays = [
  'domingo|sunday',
  'segunda|monday|lunes',
  'terca|tuesday|martes',
  'quarta|wednesday|miercoles',
  'quinta|thursday|jueves',
  'sexta|friday|viernes',
  'sabado|saturday',
].map(names => new RegExp(`^(${names})$`))

/** The day that somebody only names: "na sexta-feira". On a Friday a model has to tell which one he means. */
export function dayNamed(text: string): string | undefined {
  const [, name = ''] = /^(?:(?:n[ao]|pode ser|on|el) )?([a-z]+)(?: feira)?$/.exec(plainWords(text)) ?? []
  const days = daysUntil(name)
  return days === undefined ? undefined : shownDay(dayOf(momentOf(Date.now() + days * DAY_MS)))
}

function daysUntil(name: string): number | undefined {
  if (/^(hoje|today|hoy)$/.test(name)) return 0
  if (/^(amanha|tomorrow|manana)$/.test(name)) return 1
  const weekday = weekdays.findIndex(names => names.test(name))
  const today = new Date(saoPauloToday()).getUTCDay()
  return weekday < 0 || weekday === today ? undefined : (weekday - today + 7) % 7
}

/** With "pm" or "am", or as the shop is open. */
function hourIn(hour: string, opens: number, half?: string): number {
  if (half) return (Number(hour) % 12) + (/^p/i.test(half) ? 12 : 0)
  return Number(hour) + (/^[1-9]\d?$/.test(hour) && Number(hour) < opens ? 12 : 0)
}

/**
 * Without a year it is the next such day. Some write the month first: "05/14". In English nobody knows whether "1/8" is in
 * August, and most want to come soon.
 */
function dateIn(first: string, second: string, year?: string, isEnglish = false): string {
  const today = saoPauloToday()
  const next = (date: string, month: string) => {
    const day = `${twoDigits(month)}-${twoDigits(date)}`
    const thisYear = Number(today.slice(0, 4))
    return `${year ?? (`${thisYear}-${day}` < today ? thisYear + 1 : thisYear)}-${day}`
  }
  const [day, american] = [next(first, second), next(second, first)]
  const isSooner = isEnglish && !year && Number(first) <= 12 && american < day
  return shownDay(Number(second) > 12 || isSooner ? american : day)
}

const twoDigits = (number: number | string): string => String(number).padStart(2, '0')
