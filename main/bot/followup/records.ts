import { type FollowUpRecord, funnelStages, isFollowUpRecord } from '../../../shared/followups.ts'
import { getFollowUpFilePath, listFile } from '../../storage/index.ts'
import type { ChatAddress } from '../chat/index.ts'
import { getCurrentFormattedDate } from '../util/index.ts'

/** The customers of each account's funnel. */
export const followUps = listFile(getFollowUpFilePath, item => (isFollowUpRecord(item) ? item : undefined))

/** The place of each customer in a list, so that no message has thousands looked through. */
const placesIn = new WeakMap<readonly FollowUpRecord[], Map<string, number>>()

function placesOf(records: readonly FollowUpRecord[]): Map<string, number> {
  const places = placesIn.get(records) ?? new Map(records.map(({ numero }, place) => [numero, place]))
  placesIn.set(records, places)
  return places
}

export function recordOf({ instanceId, chatId }: ChatAddress): FollowUpRecord | undefined {
  const records = followUps.read(instanceId)
  return records[placesOf(records).get(chatId) ?? -1]
}

/** Puts a record in the place of the customer's earlier one, or behind all others. */
export function keepRecord(instanceId: string, record: FollowUpRecord): void {
  const records = followUps.read(instanceId)
  const places = placesOf(records)
  const place = places.get(record.numero) ?? records.length
  const changed = [...records]
  changed[place] = record
  placesIn.set(changed, places.set(record.numero, place))
  followUps.write(instanceId, changed, { soon: true })
}

export const stage = { waiting: 0, inFunnel: 1, bought: 2, finished: 3, optedOut: 4 } as const

export const hasOptedOut = ({ etapa }: FollowUpRecord): boolean => etapa === stage.optedOut

/** Whether a customer's silence still brings him something. */
export const isWaitedFor = ({ etapa }: FollowUpRecord): boolean => etapa === stage.waiting || etapa === stage.inFunnel

/** Customers who have opted out of an account stay out, whatever list `change` gives it. */
export function keepOptOuts(instanceId: string, change: () => void): void {
  const optOuts = followUps.read(instanceId).filter(hasOptedOut)
  change()
  for (const record of optOuts) keepRecord(instanceId, record)
}

/** Forgets whom an account would still remind. Who has left the funnel stays out of it. */
export function emptyFunnel(instanceId: string): void {
  followUps.write(
    instanceId,
    followUps.read(instanceId).filter(record => !isWaitedFor(record)),
  )
}

/** The fields that change with a record's stage. Its next wait begins now. */
export const atStage = (etapa: number) => ({ etapa, status: funnelStages[etapa]!, data: getCurrentFormattedDate() })
