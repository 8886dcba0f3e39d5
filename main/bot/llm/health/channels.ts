import { onCall, onPageOpened } from '../../../shell/index.ts'
import { allTroubles, setTrouble } from './troubles.ts'

/** Whether each account's assistant can answer. The window starts without the engines: they are loaded to be asked. */
export function assistantChannels(): void {
  onCall('check-assistant', async (_page, instanceId) => {
    const { findTrouble } = await import('./check.ts')
    return setTrouble(instanceId, await findTrouble(instanceId))
  })
  onPageOpened(page => {
    for (const [instanceId, trouble] of allTroubles()) page.send('assistant-trouble', { instanceId, trouble })
  })
}
