import { DAY_MS } from '../../shared/units.ts'

const units = 'um dois três quatro cinco seis sete oito nove dez onze doze treze quatorze quinze dezesseis dezessete'
const numbers = `zero ${units} dezoito dezenove vinte`.split(' ')
const otherForms: Record<string, number> = { uma: 1, duas: 2, tres: 3, catorze: 14, primeiro: 1, trinta: 30 }
const months = 'janeiro fevereiro março abril maio junho julho agosto setembro outubro novembro dezembro'.split(' ')
const weekdays = 'domingo segunda terça quarta quinta sexta sábado'.split(' ')

/** What people in a hurry type. */
const inFull: Record<string, string> = {
  hj: 'hoje',
  amn: 'amanhã',
  amnh: 'amanhã',
  seg: 'segunda',
  ter: 'terça',
  qua: 'quarta',
  qui: 'quinta',
  sex: 'sexta',
  sab: 'sábado',
}

/** Writes spoken numbers with digits: "vinte e três de março" becomes "23 de março". */
function withDigits(text: string): string {
  const words = text.toLowerCase().replace(/\p{L}+/gu, word => {
    const number = numbers.indexOf(word)
    return String(number >= 0 ? number : (otherForms[word] ?? inFull[word] ?? word))
  })
  return words.replace(/\b([23])0 e ([1-9])\b/g, '$1$2')
}

/** The date that somebody names, "DD/MM/YYYY". */
function dateSpoken(words: string, today: Date): string | undefined {
  const text = withDigits(words).replaceAll('amanha', 'amanhã')
  const inDays = (days: number) => shown(new Date(+today + days * DAY_MS))
  if (text.includes('depois de amanhã')) return inDays(2)
  if (text.includes('amanhã')) return inDays(1)
  if (text.includes('hoje')) return inDays(0)
  // The "segunda via" of an invoice is no Monday.
  const weekday = weekdays.findIndex(name => text.replace('segunda via', '').includes(name))
  if (weekday >= 0 && !/\bdia \d/.test(text)) return inDays(((weekday - today.getUTCDay() + 6) % 7) + 1)
  const [, day, month, year] =
    /(?:^\W*|\bdia |(?=\d+(?: de |\/)))(0?[1-9]|[12]\d|3[01])(?!\d)(?:(?: de |\/)([\p{L}\d]+))?(?:(?: de |\/)(\d{4}))?/u.exec(
      text,
    ) ?? []
  if (!day) return undefined
  const named = months.indexOf(month ?? '')
  const date = new Date(today)
  date.setUTCMonth(named >= 0 ? named : month ? Number(month) - 1 : today.getUTCMonth(), Number(day))
  if (year) date.setUTCFullYear(Number(year))
  else if (date < today) date.setUTCMonth(date.getUTCMonth() + (month ? 12 : 1))
  return shown(date)
}

const shown = (date: Date) => date.toISOString().slice(0, 10).split('-').reverse().join('/')

const dayTime = '(?: d[ae] (?:manhã|tarde|noite))'
/** "às 3", "15:30", "9h", "4 e meia da tarde" */
const clockTime = new RegExp(
  String.raw`(?<!\p{L})[àa]s? \d{1,2}(?:(?:h|:| e )\d\d|h| horas)?(?: e meia)?${dayTime}?|\d{1,2}(?:(?::|h)\d\d|h| horas| e meia)${dayTime}?|\d{1,2}${dayTime}|meio-dia`,
  'u',
)

/** The date and the time that somebody names, "DD/MM/YYYY HH:MM", each of them only if it is named. */
export function wishSpoken(words: string, today: Date, isAboutHour: boolean): string {
  const text = withDigits(words)
  const isDay = !isAboutHour || /\bdia\b|\/|\d de /.test(text)
  const [time = isDay ? '' : (/\b\d{1,2}\b/.exec(text)?.[0] ?? '')] = clockTime.exec(text) ?? []
  return [dateSpoken(text.replace(time, ''), today), timeSpoken(time)].filter(Boolean).join(' ')
}

/** The day that a text names as today: "Hoje é quinta-feira, 7 de janeiro de 2027". */
export function todayIn(text: string): Date {
  const [, day, month, year] = /hoje é [^\d]*(\d{1,2}) de (\p{L}+) de (\d{4})/iu.exec(text) ?? []
  return day ? new Date(Date.UTC(Number(year), months.indexOf(month!), Number(day))) : new Date()
}

/** The time that somebody names, "HH:MM". */
function timeSpoken(words: string): string | undefined {
  const text = withDigits(words)
    .replace('meio-dia', '12')
    .replace(/ e meia/, ':30')
  const [, hour, minutes = '00'] = /\b([01]?\d|2[0-3])(?:\s*(?::|h(?:oras?)?|e)\s*([0-5]\d))?(?!\d)/.exec(text) ?? []
  if (!hour) return undefined
  const isLater = /da (tarde|noite)/.test(text) ? Number(hour) < 12 : Number(hour) < 7 && !/da manhã|:/.test(text)
  return `${String(Number(hour) + (isLater ? 12 : 0)).padStart(2, '0')}:${minutes}`
}
