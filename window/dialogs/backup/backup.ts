import { create } from 'zustand'
import { channels } from '../../../shared/channels.ts'
import { accountName } from '../../../shared/instances.ts'
import { closeDialog, showRestored, useDashboard } from '../../dashboard/index.ts'
import { translate, translateTold } from '../../i18n/index.ts'
import { call, on } from '../../shell.ts'
import { toast } from '../../ui/toast.ts'

interface Backup {
  busy: boolean
  /** How much of it is done, from 0 to 1. */
  share: number
  /** What came of the last one, which stays to be read until the next one begins. */
  message: string
  kind: 'info' | 'success' | 'error'
}

const idle: Backup = { busy: false, share: 0, message: '', kind: 'info' }

export const useBackup = create(() => idle)

on('backup-progress', share => useBackup.setState({ share }))

export async function exportBackup(instanceId: string): Promise<void> {
  useBackup.setState({ ...idle, busy: true, message: translate('backup.exporting') })
  const { success, filePath, error } = await call(channels.BACKUP_INSTANCE, instanceId).catch(failure)
  if (!success) return fail(translate('backup.notExported', { error: translateTold(error ?? '') }))
  finish(`${translate('backup.exported')}\n${filePath}`, 3000)
  toast.success(translate('backup.exported'))
}

export async function importBackup(targetInstanceId: string, createNew: boolean): Promise<void> {
  useBackup.setState({ ...idle, busy: true, message: translate('backup.importing') })
  const request = { targetInstanceId, createNew }
  const { success, instanceId = '', error } = await call(channels.RESTORE_INSTANCE, request).catch(failure)
  if (!success) return fail(translate('backup.notImported', { error: translateTold(error ?? '') }))
  const done = [translate('backup.imported'), translate('backup.importedTo', { account: accountName(instanceId) })]
  finish(done.join('\n'), 2000)
  toast.success(done)
  showRestored(instanceId)
}

const failure = ({ message }: Error) => ({ success: false, error: message, filePath: '', instanceId: '' })

const fail = (message: string) => useBackup.setState({ busy: false, message, kind: 'error' })

/** Leaves the good news on display for a moment. */
function finish(message: string, duration: number): void {
  useBackup.setState({ busy: false, message, kind: 'success' })
  setTimeout(() => {
    if (useBackup.getState().message !== message) return
    useBackup.setState(idle)
    if (useDashboard.getState().dialog === 'backup') closeDialog()
  }, duration)
}
