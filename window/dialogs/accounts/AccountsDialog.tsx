import { Button, Text, TextInput, Title } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { addInstance, openDialog, useDashboard } from '../../dashboard/index.ts'
import { Dialog } from '../Dialog.tsx'
import { Account } from './Account.tsx'
import classes from './AccountsDialog.module.css'

const addLabel = 'Adicionar Nova Conta'

export function AccountsDialog() {
  const instances = useDashboard(state => state.instances)
  const [renamed, setRenamed] = useState<{ instanceId: string; newName: string }>()
  return (
    <Dialog name="accounts" title="Configuração de Múltiplas Contas - SAAS" size="lg">
      <Introduction />
      <Title order={3} size="h5">
        Contas Configuradas:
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
          Copiar Configurações
        </Button>
      )}
      <NewAccount />
    </Dialog>
  )
}

const Introduction = () => (
  <div className={classes.introduction}>
    <Text size="sm">
      Essa é a área para que você administre vários números de WhatsApp.
      <br />
      Siga estas instruções para adicionar e configurar uma nova conta:
    </Text>
    <Text size="sm">
      <strong>1 - Alternar Conta:</strong> Escolha uma conta diferente na lista abaixo e conecte outro número de
      WhatsApp.
    </Text>
    <Text size="sm">
      <strong>2 - Adicionar Nova Conta:</strong> Informe um nome para a nova conta e clique em "{addLabel}". O sistema
      será configurado automaticamente, permitindo o gerenciamento do novo número de WhatsApp sem a necessidade de abrir
      várias janelas ou instâncias.
    </Text>
  </div>
)

function NewAccount() {
  const [name, setName] = useState('')
  function add(event: FormEvent) {
    event.preventDefault()
    if (addInstance(name)) setName('')
  }
  return (
    <form className={classes.newAccount} onSubmit={add}>
      <TextInput
        label="Adicionar Nova Conta do WhatsApp:"
        placeholder="Nome para a nova configuração"
        value={name}
        onChange={event => setName(event.target.value)}
      />
      <Button type="submit">{addLabel}</Button>
    </form>
  )
}
