import { startFluxoInactivityMonitor } from '../../bot/flows/index.ts'

/** Begins something for an instance; what comes back ends it. */
type Start = (instanceId: string) => () => void

/** What runs while an instance is connected, and goes on through a drop. */
const works: Start[] = [startFluxoInactivityMonitor]

const running = new Map<string, (() => void)[]>()

/** Each new connection begins everything anew; what cannot begin costs only itself. */
export function startBackground(instanceId: string): void {
  endBackground(instanceId)
  const ends: (() => void)[] = []
  running.set(instanceId, ends)
  for (const start of works) {
    try {
      ends.push(start(instanceId))
    } catch (error) {
      console.error(`❌ [${instanceId}] ${start.name} não pôde começar:`, error)
    }
  }
}

export function endBackground(instanceId: string): void {
  for (const end of running.get(instanceId) ?? []) end()
  running.delete(instanceId)
}
