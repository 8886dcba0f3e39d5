import { Button, Progress, Text } from '@mantine/core'
import { IconAlertCircle, IconCircleCheck } from '@tabler/icons-react'
import { useState } from 'react'
import { accountName } from '../../../shared/instances.ts'
import { useDashboard } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Dialog } from '../Dialog.tsx'
import classes from './BackupDialog.module.css'
import { exportBackup, importBackup, useBackup } from './backup.ts'

const icons = { info: IconAlertCircle, success: IconCircleCheck, error: IconAlertCircle }

export function BackupDialog() {
  const translate = useTranslate()
  return (
    <Dialog name="backup" title={translate('backup.title')}>
      <Backup />
    </Dialog>
  )
}

function Backup() {
  const translate = useTranslate()
  // Stays the one that the dialog was opened for: a restore selects another.
  const [instanceId] = useState(useDashboard.getState().selectedInstance)
  const { busy, message, kind, share } = useBackup()
  const Icon = icons[kind]
  const actions = [
    ['backup.export', () => exportBackup(instanceId)],
    ['backup.replace', () => importBackup(instanceId, false)],
    ['backup.create', () => importBackup(instanceId, true)],
  ] as const
  return (
    <>
      <Text>
        {translate('backup.account')} <strong>{accountName(instanceId)}</strong>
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
            {translate(busy ? 'backup.busy' : label)}
          </Button>
        ))}
      </div>
      <Text size="sm" c="dimmed">
        <strong>{translate('backup.exportName')}</strong> {translate('backup.exportHelp')}
        <br />
        <strong>{translate('backup.replaceName')}</strong> {translate('backup.replaceHelp')}
        <br />
        <strong>{translate('backup.createName')}</strong> {translate('backup.createHelp')}
      </Text>
    </>
  )
}
