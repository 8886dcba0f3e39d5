import type { FollowUpRecord } from '../../../shared/followups.ts'
import { hasOptedOut, stage } from './records.ts'

type Records = readonly FollowUpRecord[]

/**
 * Takes over the owner's changes in the window: another stage, or a deletion. All else comes from the current list,
 * which may have changed since the window got its own. A customer who has opted out stays there: without his record he
 * would be reminded again as soon as he writes. Back in the funnel, a customer begins with the first step.
 */
export function mergeFollowUps(base: Records, current: Records, edited: Records): Records {
  const [before, after] = [byNumber(base), byNumber(edited)]
  return current.flatMap(record => {
    const [old, edit] = [before.get(record.numero), after.get(record.numero)]
    if (!old) return record
    if (!edit) return hasOptedOut(record) ? record : []
    const isChosen = edit.etapa !== old.etapa && !hasLeftSince(old, record)
    return isChosen ? { ...record, etapa: edit.etapa, status: edit.status, idMsgRecebida: 0 } : record
  })
}

const byNumber = (records: Records) => new Map(records.map(record => [record.numero, record]))

/** A customer's own word counts before a choice that the owner has made without knowing it. */
const hasLeftSince = (old: FollowUpRecord, { etapa }: FollowUpRecord): boolean =>
  etapa !== old.etapa && (etapa === stage.bought || etapa === stage.optedOut)
