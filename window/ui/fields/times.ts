/** Reads a time of day as people type it: "9", "930", "9h30", "18:00". */
export function timeOf(typed: string): string | undefined {
  const [, hour, minute = '00'] = /^(\d{1,2})[:h.]?(\d\d)?h?$/i.exec(typed.trim()) ?? []
  return Number(hour) < 24 && Number(minute) < 60 ? `${hour!.padStart(2, '0')}:${minute}` : undefined
}
