import { normalizePhoneNumber, numberOf, withCountry, withoutWrongCountry } from '../../../shared/phone-numbers.ts'
import { SECOND_MS } from '../../../shared/units.ts'
import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import { type ChatAddress, lineOf } from '../chat/index.ts'
import { accountsOf } from '../numbers/index.ts'

/** The numbers of an account's staff, by the form in which numbers are compared. Owners have typed some of them twice. */
export function staffOf(instanceId: string): Map<string, string> {
  const typed = settings.get(instanceId)!.NUMEROS_NOTIFICACAO
  const known = staffs.get(typed)
  if (known) return known
  const numbers = typed.map(number => withoutWrongCountry(withCountry(number) ?? number))
  const staff = new Map(numbers.map(number => [normalizePhoneNumber(number), number]))
  staffs.set(typed, staff)
  return staff
}

/** They are asked for with every message; a saved change makes a new list. */
const staffs = new WeakMap<string[], Map<string, string>>()

export const isStaff = ({ instanceId, chatId }: ChatAddress): boolean =>
  staffOf(instanceId).has(normalizePhoneNumber(numberOf(chatId)))

const LONGEST_LOOK_UP_MS = 15 * SECOND_MS

/** Many people write the ninth digit of a number whose account has none: a message to the longer one reaches nobody. */
export async function accountsBehind(instanceId: string, staff: Map<string, string>): Promise<Map<string, string>> {
  const asTyped = [...staff.values()]
  const lookUp = lineOf(instanceId)
    .whenOpen()
    .then(() => Promise.race([accountsOf(instanceId, asTyped), delay(LONGEST_LOOK_UP_MS)]))
  const accounts = await lookUp.catch(() => {})
  return new Map((accounts ?? asTyped).map(account => [normalizePhoneNumber(account), account]))
}
