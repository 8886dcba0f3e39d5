import { importedNumber, withoutWrongCountry } from '../../../shared/phone-numbers.ts'
import { changeSettings, currentSettings } from '../../dashboard/index.ts'
import { translate } from '../../i18n/index.ts'
import { toast } from '../../ui/toast.ts'

// Each gives whether the number could be taken as it was typed.

export function addNumber(typed: string): boolean {
  const number = newNumber(typed, currentSettings().NUMEROS_NOTIFICACAO)
  if (number) changeNumbers(numbers => [...numbers, number])
  return number !== undefined
}

export function replaceNumber(old: string, typed: string): boolean {
  const others = currentSettings().NUMEROS_NOTIFICACAO.filter(each => each !== old)
  const number = newNumber(typed, others)
  if (number) changeNumbers(numbers => numbers.map(each => (each === old ? number : each)))
  return number !== undefined
}

export const removeNumber = (number: string): void => changeNumbers(numbers => numbers.filter(each => each !== number))

const changeNumbers = (change: (numbers: string[]) => string[]): void =>
  changeSettings(({ NUMEROS_NOTIFICACAO }) => ({ NUMEROS_NOTIFICACAO: change(NUMEROS_NOTIFICACAO) }))

const digitsOf = (number: string): string => number.replace(/\D/g, '')

/** The digits with the country code, as notices need them; nothing, and a word about it, where that cannot be. */
function newNumber(typed: string, others: string[]): string | undefined {
  const digits = digitsOf(importedNumber(typed) ?? '')
  const number = digits === digitsOf(typed) ? digits : withoutWrongCountry(digits)
  if (!number) toast.error(translate('notices.notANumber'))
  else if (others.some(other => digitsOf(other) === number)) toast.error(translate('notices.numberTaken'))
  else return number
  return undefined
}
