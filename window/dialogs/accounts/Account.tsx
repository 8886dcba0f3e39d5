import { Button, Text, TextInput } from '@mantine/core'
import { IconCheck } from '@tabler/icons-react'
import { type FormEvent, useState } from 'react'
import { accountName } from '../../../shared/instances.ts'
import { isOfAssistant } from '../../../shared/troubles.ts'
import {
  chooseInstance,
  deleteInstance,
  hasUnsavedWork,
  isRemovable,
  renameInstance,
  useDashboard,
} from '../../dashboard/index.ts'
import { translate, useTranslate } from '../../i18n/index.ts'
import { confirm } from '../system/index.ts'
import classes from './AccountsDialog.module.css'

interface Props {
  instanceId: string
  /** What is typed while the account is being renamed. */
  newName: string | undefined
  rename: (newName: string | undefined) => void
}

export function Account({ instanceId, newName, rename }: Props) {
  const translate = useTranslate()
  if (newName !== undefined) return <RenameForm instanceId={instanceId} newName={newName} rename={rename} />
  return (
    <li className={classes.account}>
      <AccountButton instanceId={instanceId} />
      {isRemovable(instanceId) && (
        <div className={classes.actions}>
          <Button size="xs" variant="default" onClick={() => rename(instanceId)}>
            {translate('resumoConversaT.editar')}
          </Button>
          <Button size="xs" variant="default" onClick={() => remove(instanceId)}>
            {translate('resumoConversaT.excluir')}
          </Button>
        </div>
      )}
    </li>
  )
}

function AccountButton({ instanceId }: { instanceId: string }) {
  const translate = useTranslate()
  const isSelected = useDashboard(state => state.selectedInstance === instanceId)
  const { status, trouble } = useDashboard(state => state.connections.get(instanceId)) ?? {}
  const isConnected = status === 'open'
  const isUnsaved = useDashboard(state => hasUnsavedWork(state, instanceId))
  return (
    <button
      type="button"
      className={classes.choose}
      aria-current={isSelected || undefined}
      disabled={isSelected}
      onClick={() => chooseInstance(instanceId)}
    >
      <span className={classes.name}>
        {accountName(instanceId)} {isSelected && <IconCheck size={16} aria-hidden />}
      </span>
      <Text component="span" size="sm" c={isConnected ? 'lime' : 'red.4'}>
        {translate(isConnected ? 'accounts.connected' : 'accounts.disconnected')}
      </Text>
      {isConnected && isOfAssistant(trouble) && (
        <Text component="span" size="sm" c="orange.4">
          {translate('answering.nobody')}
        </Text>
      )}
      {isUnsaved && (
        <Text component="span" size="sm" c="orange.4">
          {translate('accounts.unsaved')}
        </Text>
      )}
    </button>
  )
}

function RenameForm({ instanceId, newName, rename }: Props & { newName: string }) {
  const translate = useTranslate()
  const [isSaving, setSaving] = useState(false)
  async function save(event: FormEvent) {
    event.preventDefault()
    setSaving(true)
    if (await renameInstance(instanceId, newName)) rename(undefined)
    setSaving(false)
  }
  return (
    <li>
      <form className={classes.account} onSubmit={save}>
        <TextInput
          className={classes.rename}
          aria-label={translate('accounts.rename')}
          value={newName}
          onChange={event => rename(event.target.value)}
          onKeyDown={event => event.key === 'Escape' && rename(undefined)}
          // Otherwise the key would close the dialog.
          data-mantine-stop-propagation
          autoFocus
        />
        <div className={classes.actions}>
          <Button size="xs" type="submit" loading={isSaving}>
            {translate('resumoConversaT.salvar')}
          </Button>
          <Button size="xs" variant="default" onClick={() => rename(undefined)}>
            {translate('resumoConversaT.cancelar')}
          </Button>
        </div>
      </form>
    </li>
  )
}

async function remove(instanceId: string): Promise<void> {
  const question = translate('accounts.deleteQuestion', { account: instanceId })
  if (await confirm(question, translate('resumoConversaT.excluir'))) await deleteInstance(instanceId)
}
