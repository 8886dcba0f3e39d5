const digitsOf = (text: string): string => text.replace(/[^0-9]/g, '')

/** A Brazilian mobile number in its older, shorter form: without the ninth digit, which follows the area code. */
export function removeNineFromPhoneNumber(number: string): string {
  const digits = digitsOf(number)
  return digits.length === 13 && digits.startsWith('55') ? digits.slice(0, 4) + digits.slice(5) : digits
}

/** The form in which list numbers are compared; never an address of the protocol. */
export function formatPhoneNumber(number: string): string {
  const digits = removeNineFromPhoneNumber(number)
  return digits && `${digits}@c.us`
}

/** The national number without the ninth digit for Brazil, all digits for other countries. */
export function normalizePhoneNumber(number: string): string {
  const digits = digitsOf(number)
  if (!digits.startsWith('55')) return digits
  const national = digits.slice(2)
  return national.length === 11 ? national.slice(0, 2) + national.slice(3) : national
}

export const isPhoneNumberMatch = (one: string, other: string): boolean =>
  normalizePhoneNumber(one) === normalizePhoneNumber(other)
