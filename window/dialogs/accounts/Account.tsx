import { Button, Text, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import {
  accountName,
  chooseInstance,
  deleteInstance,
  hasUnsavedEdits,
  isRemovable,
  renameInstance,
  useDashboard,
} from '../../dashboard/index.ts'
import { confirm } from '../system/index.ts'
import classes from './AccountsDialog.module.css'

interface Props {
  instanceId: string
  isRenamed: boolean
  startRename: () => void
  endRename: () => void
}

export function Account({ instanceId, isRenamed, startRename, endRename }: Props) {
  if (isRenamed) return <RenameForm instanceId={instanceId} end={endRename} />
  return (
    <li className={classes.account}>
      <AccountButton instanceId={instanceId} />
      {isRemovable(instanceId) && (
        <div className={classes.actions}>
          <Button size="xs" variant="default" onClick={startRename}>
            Editar
          </Button>
          <Button size="xs" variant="default" onClick={() => remove(instanceId)}>
            Excluir
          </Button>
        </div>
      )}
    </li>
  )
}

function AccountButton({ instanceId }: { instanceId: string }) {
  const isSelected = useDashboard(state => state.selectedInstance === instanceId)
  const isConnected = useDashboard(state => state.connections.get(instanceId)?.phase === 'connected')
  const isUnsaved = useDashboard(state => {
    const draft = state.drafts.get(instanceId)
    return draft !== undefined && hasUnsavedEdits(draft)
  })
  return (
    <button
      type="button"
      className={classes.choose}
      aria-current={isSelected || undefined}
      disabled={isSelected}
      onClick={() => chooseInstance(instanceId)}
    >
      <span className={classes.name}>{accountName(instanceId)}</span>
      <Text component="span" size="sm" c={isConnected ? 'lime' : 'red.4'}>
        {isConnected ? 'Conectado' : 'Desconectado'}
      </Text>
      {isUnsaved && (
        <Text component="span" size="sm" c="orange.4">
          Alterações não salvas
        </Text>
      )}
    </button>
  )
}

function RenameForm({ instanceId, end }: { instanceId: string; end: () => void }) {
  const [name, setName] = useState(instanceId)
  async function rename(event: FormEvent) {
    event.preventDefault()
    if (await renameInstance(instanceId, name)) end()
  }
  return (
    <li>
      <form className={classes.account} onSubmit={rename}>
        <TextInput
          className={classes.rename}
          aria-label="Novo nome"
          value={name}
          onChange={event => setName(event.target.value)}
          autoFocus
        />
        <div className={classes.actions}>
          <Button size="xs" type="submit">
            Salvar
          </Button>
          <Button size="xs" variant="default" onClick={end}>
            Cancelar
          </Button>
        </div>
      </form>
    </li>
  )
}

async function remove(instanceId: string): Promise<void> {
  const question = `Você tem certeza que quer deletar a instância ${instanceId}?`
  if (await confirm(question, 'Excluir')) await deleteInstance(instanceId)
}
