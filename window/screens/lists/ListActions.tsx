import { Button } from '@mantine/core'
import { currentSettings } from '../../dashboard/index.ts'
import { confirm } from '../../dialogs/system/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { toast } from '../../ui/toast.ts'
import type { ListFamily } from './families.ts'
import classes from './lists.module.css'

interface Props {
  family: ListFamily
  isEmpty: boolean
  clear: (name: string) => void
  remove: (name: string) => void
}

/** What can be done with the selected list as a whole; the owner is asked before anything in it is lost. */
export function ListActions({ family, isEmpty, clear, remove }: Props) {
  const translate = useTranslate()
  async function begin(act: (name: string) => void, label: string) {
    const name = currentSettings()[family.selected]
    if (isEmpty || (await confirm(translate('lists.lossQuestion', { name }), label))) act(name)
  }
  const clearLabel = translate(`${family.texts}.limparLista`)
  const removeLabel = translate(`${family.texts}.excluirLista`)
  return (
    <footer className={classes.actions}>
      <Button size="xs" variant="subtle" color="gray" disabled={isEmpty} onClick={() => begin(clear, clearLabel)}>
        {clearLabel}
      </Button>
      <Button
        size="xs"
        variant="subtle"
        color="gray"
        onClick={() => (hasOthers(family) ? begin(remove, removeLabel) : toast.error(translate(family.onlyList)))}
      >
        {removeLabel}
      </Button>
    </footer>
  )
}

const hasOthers = (family: ListFamily): boolean => currentSettings()[family.lists].length > 1
