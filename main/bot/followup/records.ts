import { type FollowUpRecord, funnelStages, isFollowUpRecord } from '../../../shared/followups.ts'
import { getFollowUpFilePath, listFile } from '../../storage/index.ts'
import type { ChatAddress } from '../chat/index.ts'
import { getCurrentFormattedDate } from '../util/index.ts'

/** The customers of each account's funnel. */
export const followUps = listFile(getFollowUpFilePath, item => (isFollowUpRecord(item) ? item : undefined))

export const recordOf = ({ instanceId, chatId }: ChatAddress): FollowUpRecord | undefined =>
  followUps.read(instanceId).find(({ numero }) => numero === chatId)

/** Puts a record in the place of the customer's earlier one, or behind all others. */
export function keepRecord(instanceId: string, record: FollowUpRecord): void {
  const records = followUps.read(instanceId)
  const place = records.findIndex(({ numero }) => numero === record.numero)
  followUps.write(instanceId, place < 0 ? [...records, record] : records.with(place, record), { soon: true })
}

export const stage = { waiting: 0, inFunnel: 1, bought: 2, finished: 3, optedOut: 4 } as const

/** Whether a customer's silence still brings him something. */
export const isWaitedFor = ({ etapa }: FollowUpRecord): boolean => etapa === stage.waiting || etapa === stage.inFunnel

/** What a record gets with another stage; its next wait begins then. */
export const atStage = (etapa: number) => ({ etapa, status: funnelStages[etapa]!, data: getCurrentFormattedDate() })
