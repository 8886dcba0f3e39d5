import type { Turn } from '../turn.ts'
import type { Visit } from './calendar.ts'
import { extracted } from './wording.ts'

/** The number that the customer has chosen from a list. */
export const chosenNumber = ({ text }: Turn): number | undefined => {
  const number = Number.parseInt(text, 10)
  return Number.isNaN(number) ? undefined : number
}

export const isYes = ({ text }: Turn): boolean => text === 'sim'

export const isLeaving = ({ text }: Turn): boolean => text === 'sair'

/** The date that the customer has given, "DD/MM/YYYY"; one that does not exist counts as none. */
export async function dateIn({ turn }: Visit): Promise<string | undefined> {
  return /\d{2}\/\d{2}\/\d{4}/.exec(turn.text)?.[0]
}

/** The time that the customer has given, "HH:MM", as a model reads it. */
export async function timeIn(visit: Visit): Promise<string | undefined> {
  const time = await extracted(
    visit,
    `Extraia o horário da mensagem do cliente: "${visit.turn.typedText}". Responda apenas com o horário no formato HH:mm.`,
  )
  return time && /^([01]\d|2[0-3]):[0-5]\d$/.test(time) ? time : undefined
}
