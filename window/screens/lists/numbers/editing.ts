import type { InstanceSettings, NumberList } from '../../../../shared/settings.ts'
import { changeSettings, currentSettings } from '../../../dashboard/index.ts'
import { type TextKey, translate } from '../../../i18n/index.ts'
import { refuse } from '../../../ui/toast.ts'
import type { NumberFamily } from '../families.ts'

export const selectedList = (settings: InstanceSettings, family: NumberFamily): NumberList | undefined =>
  settings[family.lists].find(({ nome }) => nome === settings[family.selected])

/** A number without what people write between its digits, and what the window shows between them. */
export const bareNumber = (number: string): string => number.replace(/[\s().-]/g, '')

/** Why no customer writes from a number. Every customer's arrives with its country. */
export function faultOf(number: string): TextKey | undefined {
  if (!/\d{8}/.test(bareNumber(number))) return 'lists.noNumber'
  return /^(\d{8,10}|\d{2}9\d{8})$/.test(bareNumber(number)) ? 'lists.withoutCountry' : undefined
}

/** Whether there was a selected list whose numbers could be changed. */
export function changeNumbers(family: NumberFamily, change: (numbers: string[]) => string[]): boolean {
  const selected = selectedList(currentSettings(), family)
  if (!selected) return refuse(translate('lists.noneSelected'))
  const changed = { ...selected, numeros: change(selected.numeros) }
  changeSettings(settings => ({
    [family.lists]: settings[family.lists].map(list => (list === selected ? changed : list)),
  }))
  return true
}
