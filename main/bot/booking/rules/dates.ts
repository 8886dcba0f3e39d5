import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../shared/units.ts'
import { dayOf, hourOf } from './clock.ts'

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

export const validarHora = (text: string): boolean => /^([01]\d|2[0-3]):[0-5]\d$/.test(text)

/** "05/03/2026" */
export const shownDay = (day: string): string => day.split('-').reverse().join('/')

/** "05/03/2026 14:00" */
export const shown = (moment: string): string => `${shownDay(dayOf(moment))} ${hourOf(moment)}`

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
