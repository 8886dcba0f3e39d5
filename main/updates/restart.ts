import { DAY_MS, MINUTE_MS, SECOND_MS } from '../../shared/units.ts'
import { allSilentSince, isAtWork } from '../bot/chat/index.ts'
import { now } from '../clock.ts'
import { onMessage, openPages, type Page, sendIPCToFrontend } from '../shell/index.ts'
import { delay } from '../timing.ts'
import { connectAgainAfterRestart } from '../whatsapp/sessions/index.ts'

/** Whoever writes again sooner expects the assistant to remember what was said, which a new process does not. */
const SILENCE_MS = 30 * MINUTE_MS
/** Some shops are never so silent; there a moment without a question has to do. */
const LONGEST_WAIT_MS = DAY_MS

/**
 * Resolves when the application may restart for a new version: customers have their answers and have fallen silent, and
 * nobody writes in the window. The accounts that are connected will be so again.
 */
export async function mayRestart(): Promise<void> {
  const begin = now()
  const silentAt = () => Math.min(allSilentSince() + SILENCE_MS, begin + LONGEST_WAIT_MS)
  const isQuiet = () => !isAtWork() && now() >= silentAt()
  const agreed = new Set<Page>()
  const isWindowFree = () => openPages().every(page => agreed.has(page))
  onMessage('restart-now', page => void agreed.add(page))
  while (!isQuiet() || !isWindowFree()) {
    agreed.clear()
    if (isQuiet()) sendIPCToFrontend('update-installed')
    await delay(SECOND_MS)
  }
  connectAgainAfterRestart()
}
