/** "5511988887777" as people write it: "+55 11 98888-7777". */
export function readableNumber(number: string): string {
  const brazilian = /^55(\d{2})(\d{4,5})(\d{4})$/.exec(number)
  return brazilian ? `+55 ${brazilian[1]} ${brazilian[2]}-${brazilian[3]}` : `+${number}`
}

/** A number that somebody has written, as the lists keep it; nothing when it is none. */
export function importedNumber(text: string): string | undefined {
  const digits = text.replace(/[^0-9+]/g, '')
  const number = /^\d{10,11}$/.test(digits) ? `55${digits}` : digits
  return number.length < 10 ? undefined : number
}
