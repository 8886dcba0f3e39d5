import { type FollowUpRecord, funnelStages, isFollowUpRecord } from '../../../shared/followups.ts'
import { getFollowUpFilePath, listFile, type Writing } from '../../storage/index.ts'
import { getCurrentFormattedDate } from '../util/index.ts'

/** The customers of each account's funnel. */
export const followUps = listFile(getFollowUpFilePath, item => (isFollowUpRecord(item) ? item : undefined))

export function changeRecord(
  instanceId: string,
  numero: string,
  changes: Partial<FollowUpRecord>,
  manner?: Writing,
): void {
  const records = followUps.read(instanceId)
  const place = records.findIndex(record => record.numero === numero)
  if (place >= 0) followUps.write(instanceId, records.with(place, { ...records[place]!, ...changes }), manner)
}

/** Nobody reminds a customer of anything before he writes about something else. */
export function removeRecord(instanceId: string, record: FollowUpRecord): void {
  const records = followUps.read(instanceId)
  if (records.includes(record))
    followUps.write(
      instanceId,
      records.filter(other => other !== record),
    )
}

/** A file out of reach costs nobody his answer. */
export function withFile<T>(chatId: string, work: () => T): T | undefined {
  try {
    return work()
  } catch (error) {
    console.error(`[FOLLOW-UP] ❌ O registro de ${chatId} não foi alcançado:`, error)
    return undefined
  }
}

export const stage = { waiting: 0, inFunnel: 1, bought: 2, finished: 3, optedOut: 4 } as const

/** What a record gets with another stage; its next wait begins then. */
export const atStage = (etapa: number, data = getCurrentFormattedDate()) => ({
  etapa,
  status: funnelStages[etapa]!,
  data,
})

/** The same for who gets nothing more. */
export const atEnd = (data?: string) => ({ ...atStage(stage.finished, data), proximoFollowUp: '-' })
