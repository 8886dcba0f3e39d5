import { Button } from '@mantine/core'
import { accountName } from '../../shared/instances.ts'
import { openDialog, useDashboard } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'
import classes from './TopBar.module.css'

/** Whose settings and customers are on display, where there are several accounts. */
export function Account() {
  const translate = useTranslate()
  const selected = useDashboard(state => state.selectedInstance)
  const hasOthers = useDashboard(({ instances }) => instances.some(id => id !== selected))
  if (!hasOthers) return null
  const name = accountName(selected)
  return (
    <Button
      className={classes.account}
      variant="subtle"
      color="gray"
      title={`${translate('inicioT.contaSelecionada')}: ${name}`}
      onClick={() => openDialog('accounts')}
    >
      <span>{name}</span>
    </Button>
  )
}
