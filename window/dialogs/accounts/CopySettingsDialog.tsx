import { Button, Text } from '@mantine/core'
import { useState } from 'react'
import { accountName } from '../../../shared/instances.ts'
import { copySettingsFrom, useDashboard } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Choice } from '../../ui/fields/index.ts'
import { toast } from '../../ui/toast.ts'
import { Dialog } from '../Dialog.tsx'
import classes from './AccountsDialog.module.css'

export function CopySettingsDialog() {
  const translate = useTranslate()
  const instances = useDashboard(state => state.instances)
  const selected = useDashboard(state => state.selectedInstance)
  const [chosen, setChosen] = useState('')
  const others = instances.filter(instanceId => instanceId !== selected)
  const source = others.find(instanceId => instanceId === chosen)
  return (
    <Dialog name="copy-settings" title={translate('accounts.copyTitle')}>
      <div className={classes.copy}>
        <Text>{translate('accounts.copyHelp')}</Text>
        <Choice
          aria-label={translate('accounts.source')}
          value={source ?? ''}
          options={[
            { value: '', label: translate('accounts.chooseSource') },
            ...others.map(instanceId => ({ value: instanceId, label: accountName(instanceId) })),
          ]}
          onChoose={setChosen}
        />
        <Button onClick={() => (source ? copySettingsFrom(source) : toast.warning(translate('accounts.noSource')))}>
          {translate('accounts.copy')}
        </Button>
      </div>
    </Dialog>
  )
}
