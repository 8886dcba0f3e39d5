import { existsSync } from 'node:fs'
import { isInstanceName } from '../../shared/instances.ts'
import { told } from '../../shared/told.ts'
import { settings } from '../state.ts'
import { getAuthDir, removeFolder } from '../storage/index.ts'
import { endSession } from '../whatsapp/sessions/index.ts'
import { Refusal } from './outcome.ts'

/** Takes the application off the account's phone and removes everything that is kept for it. */
export async function deleteInstance(instanceId: string): Promise<{ instanceId: string }> {
  if (!isInstanceName(instanceId)) throw new Refusal(told.unknownAccount)
  await endSession(instanceId, { logOut: true })
  const folder = getAuthDir(instanceId)
  if (!existsSync(folder)) throw new Refusal(told.unknownAccount)
  await removeFolder(folder)
  settings.delete(instanceId)
  console.log(`Instance ${instanceId} deleted`)
  return { instanceId }
}
