import { channels } from '../../shared/channels.ts'
import { isInstanceName } from '../../shared/instances.ts'
import { loadSettings, sendSettings } from '../settings/index.ts'
import { onCall, onMessage, type Page } from '../shell/index.ts'
import { getAllInstances } from '../storage/index.ts'
import { backupInstance } from './backup.ts'
import { resetChats } from './chats.ts'
import { deleteInstance } from './delete.ts'
import { outcomeOf } from './outcome.ts'
import { renameInstance } from './rename.ts'
import { restoreInstance } from './restore.ts'

export function instanceChannels(): void {
  onMessage(channels.SET_INSTANCE_ID, selectInstance)
  onMessage(channels.GET_INSTANCE_LIST, sendInstanceList)
  onMessage(channels.RENAME_INSTANCE, async (page, names) => {
    const failure = `❌ Erro ao renomear a instância ${names.oldInstanceName}`
    page.send(channels.RENAME_INSTANCE_REPLY, await outcomeOf(renameInstance(names), failure))
  })
  onMessage(channels.DELETE_INSTANCE, async (page, instanceId) => {
    const failure = `Error deleting the directory of instance ${instanceId}`
    page.send(channels.DELETE_INSTANCE_REPLY, await outcomeOf(deleteInstance(instanceId), failure))
  })
  onCall(channels.RESET_CHATS, (_page, instanceId) => resetChats(instanceId))
  onCall(channels.BACKUP_INSTANCE, (page, instanceId) =>
    outcomeOf(backupInstance(instanceId, tellProgress(page)), '❌ Erro ao criar o backup'),
  )
  onCall(channels.RESTORE_INSTANCE, (page, request) =>
    outcomeOf(restoreInstance(request, tellProgress(page)), '[restore] ❌ Erro ao restaurar o backup'),
  )
}

const tellProgress = (page: Page) => (share: number) => page.send('backup-progress', share)

/** Shows a page an instance; one that does not exist yet comes into being by it. */
function selectInstance(page: Page, instanceId: string): void {
  if (!isInstanceName(instanceId)) return
  try {
    loadSettings(instanceId)
  } catch (error) {
    console.error(`❌ Erro ao preparar a instância ${instanceId}:`, error)
  }
  sendSettings(page, instanceId)
  sendInstanceList(page)
}

function sendInstanceList(page: Page): void {
  page.send(channels.GET_INSTANCE_LIST_REPLY, getAllInstances())
}
