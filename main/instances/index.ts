import { channels } from '../../shared/channels.ts'
import { FIRST_INSTANCE, isInstanceName } from '../../shared/instances.ts'
import { isStored, loadSettings, sendSettings } from '../settings/index.ts'
import { bringWithPage, hasOwnWindow, onCall, onMessage, type Page } from '../shell/index.ts'
import { settings } from '../state.ts'
import { getAllInstances } from '../storage/index.ts'
import { allNews } from '../whatsapp/status.ts'
import { outcomeOf } from './outcome.ts'

/** What the owner rarely does is loaded when he does it. */
export function instanceChannels(): void {
  bringWithPage(() => {
    const first = settings.get(FIRST_INSTANCE)
    if (!first) return undefined
    const instances = getAllInstances()
    return { settings: first, instances, connections: allNews(), outlivesPage: !hasOwnWindow() }
  })
  onMessage(channels.SET_INSTANCE_ID, selectInstance)
  onMessage(channels.GET_INSTANCE_LIST, sendInstanceList)
  onMessage(channels.RENAME_INSTANCE, async (page, names) => {
    const { renameInstance } = await import('./rename.ts')
    const failure = `❌ Erro ao renomear a instância ${names.oldInstanceName}`
    page.send(channels.RENAME_INSTANCE_REPLY, await outcomeOf(renameInstance(names), failure))
  })
  onMessage(channels.DELETE_INSTANCE, async (page, instanceId) => {
    const { deleteInstance } = await import('./delete.ts')
    const failure = `Error deleting the directory of instance ${instanceId}`
    page.send(channels.DELETE_INSTANCE_REPLY, await outcomeOf(deleteInstance(instanceId), failure))
  })
  onCall(channels.RESET_CHATS, async (_page, instanceId) => {
    const { resetChats } = await import('./chats.ts')
    return resetChats(instanceId)
  })
  onCall(channels.BACKUP_INSTANCE, async (page, instanceId) => {
    const { backupInstance } = await import('./backup.ts')
    return outcomeOf(backupInstance(instanceId, tellProgress(page)), '❌ Erro ao criar o backup')
  })
  onCall(channels.RESTORE_INSTANCE, async (page, request) => {
    const { restoreInstance } = await import('./restore.ts')
    return outcomeOf(restoreInstance(request, tellProgress(page)), '[restore] ❌ Erro ao restaurar o backup')
  })
}

const tellProgress = (page: Page) => (share: number) => page.send('backup-progress', share)

/** Shows a page an account; one that does not exist yet comes into being by it. */
function selectInstance(page: Page, instanceId: string): void {
  if (!isInstanceName(instanceId)) return
  try {
    // A file that was replaced by hand counts.
    if (!settings.has(instanceId) || isStored(instanceId)) loadSettings(instanceId)
  } catch (error) {
    console.error(`❌ Erro ao preparar a instância ${instanceId}:`, error)
  }
  sendSettings(page, instanceId)
  sendInstanceList(page)
}

function sendInstanceList(page: Page): void {
  page.send(channels.GET_INSTANCE_LIST_REPLY, getAllInstances())
}
