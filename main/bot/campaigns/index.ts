export { registration } from './registration/dialogue.ts'

import { inBackground } from '../../timing.ts'
import { lineOf } from '../chat/index.ts'
import { finish, sendDueCampaigns } from './run.ts'
import { stopAfterBan } from './stops.ts'
import { campaigns } from './store.ts'
import { learnLock } from './strangers.ts'

const INTERVAL_MS = 30_000

/** Sends an account's campaigns when their time has come, until the function that comes back is called. */
export function startCampaigns(instanceId: string): () => void {
  resumeInterrupted(instanceId)
  stopAfterBan(instanceId)
  const account = { instanceId, line: lineOf(instanceId) }
  let isSending = false
  const timer = setInterval(() => {
    learnLock(instanceId)
    stopAfterBan(instanceId)
    if (isSending) return
    isSending = true
    inBackground('Campanhas', () => sendDueCampaigns(account).finally(() => (isSending = false)))
  }, INTERVAL_MS)
  return () => {
    clearInterval(timer)
    stopAfterBan(instanceId)
  }
}

/** What the end of the application or of a pairing has cut off goes on from where it was. */
function resumeInterrupted(instanceId: string): void {
  for (const { id, status } of campaigns.read(instanceId)) {
    if (status === 'em execução') finish(instanceId, id)
  }
}
