const LONGEST_MINUTES = 48 * 60

/** Reads a length as people type it: "1:30", "2" hours, "45" minutes. */
export function lengthOf(typed: string): string | undefined {
  const [, hours = '0', minutes = '0'] = /^(\d|\d\d(?=[:h]))?[:h]?(\d\d)?$/i.exec(typed.trim()) ?? []
  const total = Number(hours) * 60 + Number(minutes)
  if (!total || total > LONGEST_MINUTES) return undefined
  return [Math.floor(total / 60), total % 60].map(part => String(part).padStart(2, '0')).join(':')
}

/** What the computer's clock shows when it is ten in São Paulo, by whose time customers book. */
export function tenInSaoPaulo(now = new Date()): string {
  const [day] = now.toISOString().split('T')
  return new Date(`${day}T10:00-03:00`).toTimeString().slice(0, 5)
}
