import { inBackground } from '../timing.ts'
import { startPruning } from './booking/index.ts'
import { startCampaigns } from './campaigns/index.ts'
import { startFeeds } from './feeds/index.ts'
import { startFluxoInactivityMonitor } from './flows/index.ts'
import { startFollowUps } from './followup/index.ts'

/** Begins some work for an account, and gives the function that ends it. */
type Start = (instanceId: string) => () => void

/** This work runs from an account's first connection to its log-out, also through drops. */
const works: Start[] = [startFluxoInactivityMonitor, startFollowUps, startCampaigns, startFeeds, startPruning]

/** Begins all work for an account, and gives the function that ends it. A failure stops no other work. */
export function startBackground(instanceId: string): () => void {
  const ends = works.flatMap(start => {
    try {
      return start(instanceId)
    } catch (error) {
      console.error(`❌ [${instanceId}] ${start.name} não pôde começar:`, error)
      return []
    }
  })
  return () => {
    for (const end of ends) inBackground(`Fim da conta ${instanceId}`, end)
  }
}
