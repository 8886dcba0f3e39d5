import { changeSettings, currentSettings } from '../../dashboard/index.ts'
import { translate } from '../../i18n/index.ts'
import { numbersTyped } from '../../ui/numbers/index.ts'
import { toast } from '../../ui/toast.ts'

// Each gives whether all that was typed could be taken.

export function addNumbers(typed: string): boolean {
  const added = newNumbers(typed, currentSettings().NUMEROS_NOTIFICACAO)
  if (added) changeNumbers(numbers => [...numbers, ...added])
  return added !== undefined
}

export function replaceNumber(old: string, typed: string): boolean {
  const others = currentSettings().NUMEROS_NOTIFICACAO.filter(each => each !== old)
  const added = newNumbers(typed, others)
  if (added) changeNumbers(numbers => numbers.flatMap(each => (each === old ? added : each)))
  return added !== undefined
}

export const removeNumber = (number: string): void => changeNumbers(numbers => numbers.filter(each => each !== number))

const changeNumbers = (change: (numbers: string[]) => string[]): void =>
  changeSettings(({ NUMEROS_NOTIFICACAO }) => ({ NUMEROS_NOTIFICACAO: change(NUMEROS_NOTIFICACAO) }))

const digitsOf = (number: string): string => number.replace(/\D/g, '')

/** The digits with the country code, as notices need them; nothing, and a word about it, where that cannot be. */
function newNumbers(typed: string, others: string[]): string[] | undefined {
  const { numbers: all, others: rest } = numbersTyped(typed)
  const numbers = [...new Set(all)]
  if (!typed.trim()) toast.error(translate('notices.notANumber'))
  else if (rest.length > 0) toast.error(translate('lists.refusedNumbers', { entries: rest.join(', ') }))
  else if (others.some(other => numbers.includes(digitsOf(other)))) toast.error(translate('notices.numberTaken'))
  else return numbers
  return undefined
}
