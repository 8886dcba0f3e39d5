import type { AssistantTrouble } from '../../../shared/assistant.ts'
import { onCall, onPageOpened } from '../../shell/index.ts'
import { inBackground } from '../../timing.ts'
import { allTroubles } from './troubles.ts'

const LOOK_AGAIN_MS = 5 * 60_000

/** Whether each account's assistant can answer. */
export function assistantChannels(): void {
  onCall('check-assistant', (_page, instanceId) => check(instanceId))
  onPageOpened(page => {
    for (const [instanceId, trouble] of allTroubles()) page.send('assistant-trouble', { instanceId, trouble })
  })
  // Trouble may end while no customer writes.
  setInterval(lookAgain, LOOK_AGAIN_MS).unref()
}

function lookAgain(): void {
  for (const [instanceId] of allTroubles()) inBackground('Consulta ao assistente', () => check(instanceId))
}

/** The window starts without the engines. */
async function check(instanceId: string): Promise<AssistantTrouble | null> {
  const { findTrouble } = await import('./check.ts')
  return findTrouble(instanceId)
}
