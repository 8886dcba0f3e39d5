import { Button, Progress, Text } from '@mantine/core'
import { IconAlertCircle, IconCircleCheck } from '@tabler/icons-react'
import { useState } from 'react'
import { accountName } from '../../../shared/instances.ts'
import { useDashboard } from '../../dashboard/index.ts'
import { Dialog } from '../Dialog.tsx'
import classes from './BackupDialog.module.css'
import { exportBackup, importBackup, useBackup } from './backup.ts'

const icons = { info: IconAlertCircle, success: IconCircleCheck, error: IconAlertCircle }

export const BackupDialog = () => (
  <Dialog name="backup" title="Backup & Restore">
    <Backup />
  </Dialog>
)

function Backup() {
  // Stays the one that the dialog was opened for: a restore selects another.
  const [instanceId] = useState(useDashboard.getState().selectedInstance)
  const { busy, message, kind, share } = useBackup()
  const Icon = icons[kind]
  const actions = [
    ['Exportar Backup', () => exportBackup(instanceId)],
    ['Importar (Substituir)', () => importBackup(instanceId, false)],
    ['Importar (Nova Instância)', () => importBackup(instanceId, true)],
  ] as const
  return (
    <>
      <Text>
        Instância atual: <strong>{accountName(instanceId)}</strong>
      </Text>
      <div className={classes.message} data-kind={kind} role="status">
        {message && (
          <>
            <Icon aria-hidden />
            <Text>{message}</Text>
          </>
        )}
      </div>
      {busy && <Progress value={share * 100} aria-label={message} />}
      <div className={classes.actions}>
        {actions.map(([label, act], index) => (
          <Button key={label} variant={index === 0 ? 'filled' : 'default'} disabled={busy} onClick={act}>
            {busy ? 'Processando...' : label}
          </Button>
        ))}
      </div>
      <Text size="sm" c="dimmed">
        <strong>Exportar:</strong> Cria um arquivo .pexa com todas as configurações e dados da instância.
        <br />
        <strong>Importar (Substituir):</strong> Substitui os dados da instância atual.
        <br />
        <strong>Importar (Nova):</strong> Cria uma nova instância com os dados do backup.
      </Text>
    </>
  )
}
