import type { Opening } from '../rules/opening.ts'
import { weekdays } from '../rules/opening.ts'
import type { TavrelBusiness, WorkingTime } from './records.ts'

/** When a member of staff can be booked. */
export function openingOf(business: TavrelBusiness, staffId: unknown): Opening {
  const shifts = business.dadosWorkingDaysMasterTavrel.filter(({ staff_id, start }) => staff_id === staffId && start)
  return {
    hours: byWeekday(shifts),
    breaks: byWeekday(business.dadosWorkingTimesMasterTavrel),
    // The 5th of March is "2026-3-5" there.
    holidays: business.holidaysMasterTavrel.map(day => day.replace(/-(?=\d(-|$))/g, '-0')),
  }
}

/** The first row of a day counts. Tavrel counts the days from Sunday, which is 1, and may write seconds. */
function byWeekday(rows: WorkingTime[]): Opening['hours'] {
  const days = rows.map(({ day, start, end }) => {
    const hours = { inicio: (start ?? '').slice(0, 5), fim: (end ?? '').slice(0, 5) }
    return [weekdays[Number(day) - 1], hours] as const
  })
  return Object.fromEntries(days.toReversed())
}
