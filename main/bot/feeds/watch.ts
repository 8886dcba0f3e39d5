import type { Feed } from '../../../shared/feeds.ts'
import type { Page } from '../../shell/index.ts'
import { delay, inBackground } from '../../timing.ts'
import { lineOf } from '../chat/index.ts'
import { endFailure, logFailure } from './failures.ts'

const PAUSE_MS: Record<Feed, number> = { reminders: 60_000, orders: 60_000, messages: 20_000 }

/** What each open page shows: the feeds of its account that are on there. */
const shown = new Map<Page, { instanceId: string; feeds: Feed[] }>()
const running = new Set<string>()

/** A feed runs once, however many pages show its account, and for as long as one of them does. */
export function watchFeeds(page: Page, instanceId: string, feeds: Feed[]): void {
  for (const known of shown.keys()) if (known.isDestroyed()) shown.delete(known)
  shown.set(page, { instanceId, feeds })
  for (const feed of feeds) inBackground(`Serviço (${feed})`, () => run(instanceId, feed))
}

const isShown = (instanceId: string, feed: Feed): boolean =>
  [...shown].some(([page, its]) => !page.isDestroyed() && its.instanceId === instanceId && its.feeds.includes(feed))

async function run(instanceId: string, feed: Feed): Promise<void> {
  const name = `${feed} ${instanceId}`
  if (running.has(name)) return
  running.add(name)
  console.log(`🔔 As mensagens do serviço são buscadas (${name})`)
  while (isShown(instanceId, feed)) {
    await deliver(instanceId, feed)
    await delay(PAUSE_MS[feed])
  }
  running.delete(name)
  console.log(`🔕 As mensagens do serviço não são mais buscadas (${name})`)
}

/** One round. What fails is asked for again in the next one. */
async function deliver(instanceId: string, feed: Feed): Promise<void> {
  const isOn = () => isShown(instanceId, feed) && Boolean(lineOf(instanceId).session)
  const failure = `As mensagens do serviço não foram buscadas (${feed} ${instanceId})`
  try {
    await lineOf(instanceId).isOpen()
    const { deliverWaiting } = await import('./delivery.ts')
    if (isOn()) await deliverWaiting(instanceId, feed, isOn)
    endFailure(failure)
  } catch (error) {
    logFailure(failure, error)
  }
}
