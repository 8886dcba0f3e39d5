import { type InstanceSettings, type Weekday, type WeekdayHours, weekdays } from '../../../shared/settings.ts'

/** What keeps the hours of an open day from working as the owner means them. */
type HoursFault = 'noHours' | 'endsFirst' | 'breakUnfinished'

export function hoursFault(settings: InstanceSettings, day: Weekday): HoursFault | undefined {
  if (!settings.DIAS_ATIVOS[day]) return undefined
  const { inicio, fim } = settings.HORARIOS[day]
  const pause = settings.HORARIOS_PAUSA[day]
  if (!inicio || !fim) return 'noHours'
  if (fim <= inicio || (pause.inicio && pause.fim && pause.fim <= pause.inicio)) return 'endsFirst'
  return Boolean(pause.inicio) === Boolean(pause.fim) ? undefined : 'breakUnfinished'
}

/** Gives the open days that have no hours those of the first day that has some, with its break. */
export function fillHours(settings: InstanceSettings): Partial<InstanceSettings> {
  const { HORARIOS, HORARIOS_PAUSA } = settings
  const model = modelDay(settings)!
  const days = weekdays.filter(day => hoursFault(settings, day) === 'noHours')
  const copies = (hours: Record<Weekday, WeekdayHours>) => Object.fromEntries(days.map(day => [day, hours[model]]))
  return {
    HORARIOS: { ...HORARIOS, ...copies(HORARIOS) },
    HORARIOS_PAUSA: { ...HORARIOS_PAUSA, ...copies(HORARIOS_PAUSA) },
  }
}

/** The day whose hours others can take over. */
export const modelDay = (settings: InstanceSettings): Weekday | undefined =>
  weekdays.find(day => settings.DIAS_ATIVOS[day] && !hoursFault(settings, day))
