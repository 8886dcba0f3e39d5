import type { InstanceSettings, Weekday, WeekdayHours } from '../../../../shared/settings.ts'
import type { Opening } from '../rules/opening.ts'

/** The hours that the owner has set. */
export const openingOf = ({ DIAS_ATIVOS, HORARIOS, HORARIOS_PAUSA }: InstanceSettings): Opening => ({
  hours: only(HORARIOS, day => DIAS_ATIVOS[day]),
  // The window leaves ":" behind where a time was taken out again.
  breaks: only(HORARIOS_PAUSA, (_, { inicio, fim }) => /\d/.test(inicio) && /\d/.test(fim)),
  holidays: [],
})

function only(week: Record<Weekday, WeekdayHours>, counts: (day: Weekday, hours: WeekdayHours) => boolean) {
  const days = Object.entries(week) as [Weekday, WeekdayHours][]
  return Object.fromEntries(days.filter(([day, hours]) => counts(day, hours)))
}
