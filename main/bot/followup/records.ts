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
  followUps.write(
    instanceId,
    records.map(record => (record.numero === numero ? { ...record, ...changes } : record)),
    manner,
  )
}

export const stage = { waiting: 0, inFunnel: 1, bought: 2, finished: 3, optedOut: 4 } as const

/** What a record gets with another stage; its next wait begins then. */
export const atStage = (etapa: number, data = getCurrentFormattedDate()) => ({
  etapa,
  status: funnelStages[etapa]!,
  data,
})
