export { registration } from './registration/dialogue.ts'

import { inRounds } from '../../timing.ts'
import { lineOf } from '../chat/index.ts'
import { sendDueCampaigns } from './run.ts'
import { stopAfterBan } from './stops.ts'
import { learnLock } from './strangers.ts'

const INTERVAL_MS = 30_000

/** Sends an account's campaigns when their time has come, until the function that comes back is called. */
export function startCampaigns(instanceId: string): () => void {
  const account = { instanceId, line: lineOf(instanceId) }
  const endWatch = inRounds('Bloqueios do WhatsApp', INTERVAL_MS, () => {
    learnLock(instanceId)
    stopAfterBan(instanceId)
  })
  const endSending = inRounds('Campanhas', INTERVAL_MS, () => sendDueCampaigns(account))
  return () => {
    endWatch()
    endSending()
    stopAfterBan(instanceId)
  }
}
