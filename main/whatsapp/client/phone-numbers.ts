import { normalizePhoneNumber } from '../../../shared/phone-numbers.ts'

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

export const isPhoneNumberMatch = (one: string, other: string): boolean =>
  normalizePhoneNumber(one) === normalizePhoneNumber(other)
