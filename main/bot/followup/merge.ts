import type { FollowUpRecord } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'
import { adicionarNumeroNaBlacklist, removeFromBlacklist } from '../../settings/index.ts'
import { followUps, stage } from './records.ts'

/** Keeps the window's edit. Whom the owner opts out there gets no campaigns either, until she takes it back. */
export function saveMerged(
  instanceId: string,
  base: readonly FollowUpRecord[],
  edited: readonly FollowUpRecord[],
): boolean {
  const current = followUps.read(instanceId)
  const before = byNumber(current)
  const merged = mergeFollowUps(base, current, edited)
  const isKept = merged.every(({ numero, etapa }) => {
    const old = before.get(numero)?.etapa
    if (etapa === old) return true
    if (etapa === stage.optedOut) return adicionarNumeroNaBlacklist(numberOf(numero), instanceId)
    return old !== stage.optedOut || removeFromBlacklist(numberOf(numero), instanceId)
  })
  return isKept && followUps.write(instanceId, merged)
}

/**
 * What the window's edit makes of the current list, which may have changed since the window got its own: a record that
 * is gone from it was deleted, another stage was chosen, and everything else comes from the current list. Who has left
 * that meanwhile comes back with the stage that was chosen for him: nobody else knows that he wants no more messages.
 */
export function mergeFollowUps(
  base: readonly FollowUpRecord[],
  current: readonly FollowUpRecord[],
  edited: readonly FollowUpRecord[],
): readonly FollowUpRecord[] {
  if (current === base) return edited
  const before = byNumber(base)
  const after = byNumber(edited)
  const known = byNumber(current)
  const chosen = edited.filter(({ numero, etapa }) => !known.has(numero) && etapa !== before.get(numero)?.etapa)
  const kept = current.flatMap(record => {
    const [old, edit] = [before.get(record.numero), after.get(record.numero)]
    if (!old) return record
    if (!edit) return []
    if (edit.etapa === old.etapa || hasLeftSince(old, record)) return record
    return { ...record, etapa: edit.etapa, status: edit.status }
  })
  return [...kept, ...chosen]
}

const byNumber = (records: readonly FollowUpRecord[]) => new Map(records.map(record => [record.numero, record]))

/** What a customer says of himself counts, whatever the owner has chosen without knowing it. */
const hasLeftSince = (old: FollowUpRecord, { etapa }: FollowUpRecord): boolean =>
  etapa !== old.etapa && (etapa === stage.bought || etapa === stage.optedOut)
