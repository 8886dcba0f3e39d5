import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { BackupMetadata } from '../../shared/channels.ts'
import { told } from '../../shared/told.ts'
import { applicationFolder } from '../config.ts'
import { showSaveDialog } from '../shell/index.ts'
import { getAuthDir } from '../storage/index.ts'
import { Refusal } from './outcome.ts'
import { pack } from './pack.ts'

export const backupFilters = [{ name: told.backups, extensions: ['pexa'] }]

/** Saves everything that an account has in one file, where its owner wants it; the account goes on working. */
export async function backupInstance(instanceId: string, tell: (share: number) => void): Promise<{ filePath: string }> {
  const folder = getAuthDir(instanceId)
  if (!existsSync(folder)) throw new Refusal(told.noAccount)
  const filePath = await showSaveDialog({
    title: told.saveBackup,
    defaultPath: `pexaro-backup-${instanceId}-${new Date().toISOString().slice(0, 10)}.pexa`,
    filters: backupFilters,
  })
  if (!filePath) throw new Refusal(told.backupCancelled)
  await pack(folder, filePath, await metadataOf(instanceId), tell)
  console.log(`💾 Backup criado: ${filePath}`)
  return { filePath }
}

async function metadataOf(instanceId: string): Promise<BackupMetadata> {
  const { version } = JSON.parse(await readFile(join(applicationFolder, 'package.json'), 'utf8'))
  return { version, instanceId, backupDate: new Date().toISOString(), platform: process.platform }
}
