import { isAtWork } from '../bot/chat/index.ts'
import { onMessage, openPages, type Page, sendIPCToFrontend } from '../shell/index.ts'
import { delay } from '../timing.ts'
import { connectAgainAfterRestart } from '../whatsapp/sessions/index.ts'

/** In a busy shop there is always a customer who waits for his answer. */
const MOST_SECONDS_OF_WORK = 600

/**
 * Resolves when the application may restart for a new version: nobody writes in the window, and customers have their
 * answers. The accounts that are connected will be so again.
 */
export async function mayRestart(): Promise<void> {
  const agreed = new Set<Page>()
  const isWindowFree = () => openPages().every(page => agreed.has(page))
  onMessage('restart-now', page => void agreed.add(page))
  let seconds = 0
  while (!isWindowFree() || (isAtWork() && seconds++ < MOST_SECONDS_OF_WORK)) {
    agreed.clear()
    sendIPCToFrontend('update-installed')
    await delay(1000)
  }
  connectAgainAfterRestart()
}
