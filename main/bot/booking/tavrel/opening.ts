import { weekdays } from '../../../../shared/settings.ts'
import { adicionarMinutos } from '../rules/clock.ts'
import type { Opening } from '../rules/opening.ts'
import type { TavrelBusiness, WorkingTime } from './records.ts'

export function openingOf(business: TavrelBusiness, staffId: unknown): Opening {
  // An appointment may lack its member of staff.
  const shifts = business.dadosWorkingDaysMasterTavrel.filter(({ staff_id }) => !staffId || staff_id === staffId)
  return {
    hours: byWeekday(shifts),
    breaks: byWeekday(business.dadosWorkingTimesMasterTavrel),
    // The 5th of March is "2026-3-5" there.
    holidays: business.holidaysMasterTavrel.map(day => day.replace(/-(?=\d(-|$))/g, '-0')),
  }
}

/** The first row of a day counts; without its hours it is a day off. Tavrel counts the days from Sunday, which is 1. */
function byWeekday(rows: WorkingTime[]): Opening['hours'] {
  const days = rows.flatMap(({ day, start, end }) =>
    start && end ? [[weekdays[Number(day) - 1], { inicio: withoutSeconds(start), fim: withoutSeconds(end) }]] : [],
  )
  return Object.fromEntries(days.toReversed())
}

const withoutSeconds = (time: string): string => adicionarMinutos(time, '00:00')
