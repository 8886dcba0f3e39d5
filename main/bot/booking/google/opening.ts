import type { InstanceSettings, Weekday, WeekdayHours } from '../../../../shared/settings.ts'
import type { Opening } from '../rules/opening.ts'

export const openingOf = ({ DIAS_ATIVOS, HORARIOS, HORARIOS_PAUSA }: InstanceSettings): Opening => ({
  hours: complete(HORARIOS, day => DIAS_ATIVOS[day]),
  breaks: complete(HORARIOS_PAUSA),
  holidays: [],
})

/** The days that have both hours. An emptied one may have left a ":" behind. */
function complete(week: Record<Weekday, WeekdayHours>, counts = (_: Weekday) => true): Opening['hours'] {
  const days = Object.entries(week) as [Weekday, WeekdayHours][]
  const isSet = ({ inicio, fim }: WeekdayHours) => /\d/.test(inicio) && /\d/.test(fim)
  return Object.fromEntries(days.filter(([day, hours]) => counts(day) && isSet(hours)))
}
