import { DAY_MS, HOUR_MS } from '../../shared/units.ts'

const weekdays = ['domingo', 'segunda', 'terça', 'quarta', 'quinta', 'sexta', 'sábado']
const SAO_PAULO_BEHIND_MS = 3 * HOUR_MS

/** A date of the calendar that shows no clock, as DD/MM/AAAA. */
const written = (date: Date): string => date.toISOString().slice(0, 10).split('-').reverse().join('/')

/** The day that somebody names, as DD/MM/AAAA: "7/1", "amanhã", "sexta". */
export function dayIn(words: string): string | undefined {
  const today = new Date(Date.now() - SAO_PAULO_BEHIND_MS)
  const [, day, month, year = today.getUTCFullYear()] = /(\d{1,2})\/(\d{1,2})(?:\/(\d{4}))?/.exec(words) ?? []
  if (day) return `${day.padStart(2, '0')}/${month!.padStart(2, '0')}/${year}`
  const text = words.toLowerCase()
  const weekday = weekdays.findIndex(name => text.includes(name))
  const untilWeekday = weekday < 0 ? undefined : (weekday - today.getUTCDay() + 7) % 7 || 7
  const days = text.includes('hoje') ? 0 : text.includes('amanhã') ? 1 : untilWeekday
  return days === undefined ? undefined : written(new Date(today.getTime() + days * DAY_MS))
}

/** The hour that somebody names, as HH:mm: "15:00", "9h30", "às 10". */
export function hourIn(words: string): string | undefined {
  const [, hour, minutes = '00'] =
    /(?<![\d/])(\d{1,2})[:h](\d\d)?/.exec(words) ?? /(?:^|às )(\d{1,2})$/.exec(words.trim()) ?? []
  return hour && `${hour.padStart(2, '0')}:${minutes}`
}
