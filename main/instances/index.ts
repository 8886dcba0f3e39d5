import { channels } from '../../shared/channels.ts'
import { isInstanceName } from '../../shared/instances.ts'
import { loadSettings, sendSettings } from '../settings/index.ts'
import { onMessage, type Page } from '../shell/index.ts'
import { listInstances } from '../storage/index.ts'

export function instanceChannels(): void {
  onMessage(channels.SET_INSTANCE_ID, selectInstance)
  onMessage(channels.GET_INSTANCE_LIST, sendInstanceList)
}

/** Shows a page an instance; one that does not exist yet comes into being by it. */
async function selectInstance(page: Page, instanceId: string): Promise<void> {
  if (!isInstanceName(instanceId)) return
  try {
    loadSettings(instanceId)
  } catch (error) {
    console.error(`❌ Erro ao preparar a instância ${instanceId}:`, error)
  }
  sendSettings(page, instanceId)
  await sendInstanceList(page)
}

async function sendInstanceList(page: Page): Promise<void> {
  page.send(channels.GET_INSTANCE_LIST_REPLY, await listInstances())
}
