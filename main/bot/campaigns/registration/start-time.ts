type StartFault = 'format' | 'day' | 'month' | 'year' | 'hour' | 'minute' | 'calendar' | 'past'

/** A start as the owner writes it, "25/12/2029 14:30", in the form in which campaigns keep it; or its first fault. */
export function readStart(text: string, now: Date): { dataHoraInicio: string } | { fault: StartFault } {
  const parts = /^(\d\d)\/(\d\d)\/(\d{4})\s+(\d\d):(\d\d)$/.exec(text.trim())
  if (!parts) return { fault: 'format' }
  const [dd, mm, yyyy, hh, min] = parts.slice(1) as [string, string, string, string, string]
  const bounds: [StartFault, value: string, least: number, most: number][] = [
    ['day', dd, 1, 31],
    ['month', mm, 1, 12],
    ['year', yyyy, 2024, 2030],
    ['hour', hh, 0, 23],
    ['minute', min, 0, 59],
  ]
  const outside = bounds.find(([, value, least, most]) => Number(value) < least || Number(value) > most)
  if (outside) return { fault: outside[0] }
  const start = new Date(Number(yyyy), Number(mm) - 1, Number(dd), Number(hh), Number(min))
  if (start.getDate() !== Number(dd)) return { fault: 'calendar' }
  return start > now ? { dataHoraInicio: `${yyyy}-${mm}-${dd}T${hh}:${min}` } : { fault: 'past' }
}
