import type { InstanceSettings, Weekday } from '../../../shared/settings.ts'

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
