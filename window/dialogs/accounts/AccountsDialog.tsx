import { Button, Text, TextInput, Title } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { addInstance, openDialog, useDashboard } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Dialog } from '../Dialog.tsx'
import { Account } from './Account.tsx'
import classes from './AccountsDialog.module.css'

export function AccountsDialog() {
  const translate = useTranslate()
  const instances = useDashboard(state => state.instances)
  const [renamed, setRenamed] = useState<{ instanceId: string; newName: string }>()
  return (
    <Dialog name="accounts" title={translate('accounts.title')} size="lg">
      <Introduction />
      <Title order={3} size="h5">
        {translate('accounts.existing')}
      </Title>
      <ul className={classes.accounts}>
        {instances.map(instanceId => (
          <Account
            key={instanceId}
            instanceId={instanceId}
            newName={renamed?.instanceId === instanceId ? renamed.newName : undefined}
            rename={newName => setRenamed(newName === undefined ? undefined : { instanceId, newName })}
          />
        ))}
      </ul>
      {instances.length > 1 && (
        <Button variant="default" onClick={() => openDialog('copy-settings')}>
          {translate('accounts.copy')}
        </Button>
      )}
      <NewAccount />
    </Dialog>
  )
}

function Introduction() {
  const translate = useTranslate()
  return (
    <div className={classes.introduction}>
      <Text size="sm">{translate('accounts.purpose')}</Text>
      <details>
        <summary>{translate('accounts.howTo')}</summary>
        <Text size="sm">
          <strong>{translate('accounts.switching')}</strong> {translate('accounts.switchingHelp')}
        </Text>
        <Text size="sm">
          <strong>{translate('accounts.adding')}</strong>{' '}
          {translate('accounts.addingHelp', { button: translate('accounts.add') })}
        </Text>
      </details>
    </div>
  )
}

function NewAccount() {
  const translate = useTranslate()
  const [name, setName] = useState('')
  function add(event: FormEvent) {
    event.preventDefault()
    if (addInstance(name)) setName('')
  }
  return (
    <form className={classes.newAccount} onSubmit={add}>
      <TextInput
        label={translate('accounts.newName')}
        placeholder={translate('accounts.newNameExample')}
        value={name}
        onChange={event => setName(event.target.value)}
      />
      <Button type="submit">{translate('accounts.add')}</Button>
    </form>
  )
}
