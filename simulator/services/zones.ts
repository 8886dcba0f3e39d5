const OFFSET = /(?:Z|[+-]\d\d:\d\d)$/

/** A moment as a clock in this zone shows it: "2027-01-04T10:00:00-03:00". */
export function inZone(moment: number | Date, timeZone: string): string {
  const shown = new Date(moment).toLocaleString('sv-SE', { timeZone, timeZoneName: 'longOffset' })
  const [date, time, offset] = shown.replace('−', '-').split(/ (?:GMT)?/)
  return `${date}T${time}${offset === '+00:00' ? 'Z' : offset || 'Z'}`
}

/** The moment that a text names; one without an offset is read by the clock of the zone. */
export function momentOf(text: string, timeZone: string): number {
  if (OFFSET.test(text)) return Date.parse(text)
  const [offset] = OFFSET.exec(inZone(Date.parse(`${text}Z`), timeZone))!
  return Date.parse(text + offset)
}

/** Node.js takes the 31st of February for the 3rd of March. */
export const isDate = (text: string) =>
  /^\d{4}-\d\d-\d\d$/.test(text) && !Number.isNaN(Date.parse(text)) && new Date(text).toISOString().startsWith(text)

export function isZone(name: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en', { timeZone: name }))
  } catch {
    return false
  }
}
