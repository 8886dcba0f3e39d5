import { Button, Text } from '@mantine/core'
import { useState } from 'react'
import { accountName } from '../../../shared/instances.ts'
import { copySettingsFrom, useDashboard } from '../../dashboard/index.ts'
import { Choice } from '../../ui/fields/index.ts'
import { toast } from '../../ui/toast.ts'
import { Dialog } from '../Dialog.tsx'
import classes from './AccountsDialog.module.css'

export function CopySettingsDialog() {
  const instances = useDashboard(state => state.instances)
  const selected = useDashboard(state => state.selectedInstance)
  const [chosen, setChosen] = useState('')
  const others = instances.filter(instanceId => instanceId !== selected)
  const source = others.find(instanceId => instanceId === chosen)
  return (
    <Dialog name="copy-settings" title="Selecionar Instância para Copiar Configurações">
      <div className={classes.copy}>
        <Text>Escolha uma instância existente para copiar todas as suas configurações.</Text>
        <Choice
          aria-label="Instância"
          value={source ?? ''}
          options={[
            { value: '', label: 'Escolha uma instância' },
            ...others.map(instanceId => ({ value: instanceId, label: accountName(instanceId) })),
          ]}
          onChoose={setChosen}
        />
        <Button
          onClick={() =>
            source ? copySettingsFrom(source) : toast.warning('Por favor, selecione uma instância para copiar.')
          }
        >
          Copiar Configurações
        </Button>
      </div>
    </Dialog>
  )
}
