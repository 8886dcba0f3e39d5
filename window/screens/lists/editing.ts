import { changeSettings, currentSettings, openDialog } from '../../dashboard/index.ts'
import type { ListFamily } from './families.ts'

export const selectList = (family: ListFamily, name: string): void => changeSettings({ [family.selected]: name })

/** Whether a list could be added under the name. */
export function addList(family: ListFamily, name: string): boolean {
  const isTaken = currentSettings()[family.lists].some(({ nome }) => nome === name)
  if (isTaken || !name) {
    openDialog(isTaken ? 'list-name-taken' : 'list-without-name')
    return false
  }
  changeSettings(settings => ({ [family.lists]: [...settings[family.lists], { nome: name, ...family.noEntries }] }))
  if (family.isNewListSelected) selectList(family, name)
  return true
}

/** If the list was the selected one, the first that remains takes its place. */
export function removeList(family: ListFamily, name: string, instanceId?: string): void {
  changeSettings(settings => {
    const remaining = settings[family.lists].filter(({ nome }) => nome !== name)
    const selected = settings[family.selected]
    return { [family.lists]: remaining, [family.selected]: selected === name ? (remaining[0]?.nome ?? '') : selected }
  }, instanceId)
}
