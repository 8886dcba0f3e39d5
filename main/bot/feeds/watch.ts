import { type Feed, feedSwitches, feeds } from '../../../shared/feeds.ts'
import { config } from '../../config.ts'
import type { Page } from '../../shell/index.ts'
import { settings } from '../../state.ts'
import { lineOf } from '../chat/index.ts'

const PAUSE_MS: Record<Feed, number> = { reminders: 60_000, orders: 60_000, messages: 20_000 }

/** The address of the maker's service; empty while the installation is not connected to it. */
export const serviceAddress = (): string => config.PEXARO_SERVICE_TOKEN && config.PEXARO_SERVICE_URL

/** Brings an account's customers what waits for them there, until the function that comes back is called. */
export function startFeeds(instanceId: string): () => void {
  for (const feed of feeds) void round(instanceId, feed)
  const timers = feeds.map(feed => setInterval(() => void round(instanceId, feed), PAUSE_MS[feed]))
  return () => {
    for (const timer of timers) clearInterval(timer)
  }
}

/** The feeds that are on in each open page, saved or not. */
const shown = new Map<Page, { instanceId: string; feeds: Feed[] }>()

/** A feed begins and ends as soon as it is switched in a page. */
export function watchFeeds(page: Page, instanceId: string, feeds: Feed[]): void {
  for (const known of shown.keys()) if (known.isDestroyed()) shown.delete(known)
  shown.set(page, { instanceId, feeds })
  for (const feed of feeds) void round(instanceId, feed)
}

function isOn(instanceId: string, feed: Feed): boolean {
  const pages = [...shown].filter(([page, its]) => !page.isDestroyed() && its.instanceId === instanceId)
  if (pages.length > 0) return pages.some(([, its]) => its.feeds.includes(feed))
  return settings.get(instanceId)?.[feedSwitches[feed]] === true
}

/** The rounds that are under way: no message goes out in two of them. */
const rounds = new Set<string>()

/** Delivers the messages that wait. Those that fail are asked for again in the next round. */
async function round(instanceId: string, feed: Feed): Promise<void> {
  const name = `${feed} ${instanceId}`
  const isWanted = () => isOn(instanceId, feed) && Boolean(lineOf(instanceId).session)
  if (!serviceAddress() || !isOn(instanceId, feed) || rounds.has(name)) return
  rounds.add(name)
  try {
    await lineOf(instanceId).whenOpen()
    const { deliverWaiting } = await import('./delivery.ts')
    if (isWanted()) await deliverWaiting(instanceId, feed, isWanted)
  } catch (error) {
    console.error(`❌ As mensagens do serviço não foram buscadas (${name}):`, (error as Error).message)
  } finally {
    rounds.delete(name)
  }
}
