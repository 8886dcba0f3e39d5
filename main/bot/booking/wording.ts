import { generateCustomResponse } from '../llm/index.ts'
import { dayAsRead, spokenLanguage } from '../util/index.ts'
import type { Visit } from './calendar.ts'
import type { Line } from './prompts.ts'
import { dayOf, hourOf } from './rules/clock.ts'
import { dayInWords } from './rules/dates.ts'
import type { Appointment } from './types.ts'

type Wording = string | ((...facts: unknown[]) => string)

/** What the customer reads: as a model writes it, where the calendar has a prompt for that, or as it stands. Never fails. */
export async function worded({ calendar, texts, turn }: Visit, ...[name, ...facts]: Line): Promise<string> {
  const text = texts[name] as Wording
  const asItStands = typeof text === 'string' ? text : text(...facts)
  const prompt = (calendar.prompts[name] as Exclude<Wording, string> | undefined)?.(...facts)
  if (!prompt) return asItStands
  return generateCustomResponse({ prompt: asItStands, instanceId: turn.instanceId })
}

/** "05/03/2026 14:00", as customers read it. */
export const timeAsRead = ({ turn }: Visit, moment: string): string =>
  `${dayAsRead(turn.instanceId, dayOf(moment))} ${hourOf(moment)}`

/** An appointment as customers know it. */
export const titled = (visit: Visit, { title, start }: Pick<Appointment, 'title' | 'start'>): string =>
  `*${title}*${start ? `: ${timeAsRead(visit, start)}` : ''}`

/** How we have understood the customer, as far as he has told what he wants; the next question follows. */
export function noted(visit: Visit, day?: string, hour?: string): string {
  const name = visit.calendar.nameOf?.(visit)
  const when = [day && dayInWords(day, spokenLanguage(visit.turn.instanceId)), hour].filter(Boolean).join(', ')
  return [name && `📌 *${name}*`, when && notedTime(when)].filter(Boolean).join('\n')
}

export const notedTime = (when: string): string => `🗓️ *${when}*`
