import { generateCustomResponse } from '../llm/index.ts'
import { dayAsRead } from '../util/index.ts'
import { dayOf, hourOf } from './rules/clock.ts'
import { shownDay } from './rules/dates.ts'
import { nextOpenDay } from './rules/opening.ts'
import type { Appointment } from './types.ts'
import type { Visit } from './visit.ts'

export const worded = ({ turn }: Visit, text: string): Promise<string> =>
  generateCustomResponse({ instanceId: turn.instanceId, text })

/** A day on which the shop is open, as an example of how to write one: some customers type just this one. */
export const exampleDay = (visit: Visit): string => shownDay(nextOpenDay(visit.calendar.openingFor(visit)))

/** The day that the customer has chosen, as he reads it. */
export const chosenDay = ({ booking, turn }: Visit): string => dayAsRead(turn.instanceId, booking.data)

/** "05/03/2026 14:00", as customers read it. */
const timeAsRead = ({ turn }: Visit, moment: string): string =>
  `${dayAsRead(turn.instanceId, dayOf(moment))} ${hourOf(moment)}`

/** An appointment as customers know it; one of a whole day has no time. */
export const titled = (visit: Visit, { title, start }: Pick<Appointment, 'title' | 'start'>): string =>
  `*${title}*${start ? `: ${timeAsRead(visit, start)}` : ''}`
