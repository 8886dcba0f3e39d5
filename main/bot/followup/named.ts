import type { FollowUpRecord } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'
import { adicionarNumeroNaBlacklist, removeFromBlacklist } from '../../settings/index.ts'
import { whenNamed } from '../chat/index.ts'
import { hasOptedOut } from '../util/index.ts'
import { followUps, withFile } from './records.ts'

// A customer whose number becomes known stays at his stage, and opted out.
whenNamed(({ instanceId, chatId }, hiddenId) => {
  withFile(chatId, () => followUps.write(instanceId, withNumber(followUps.read(instanceId), hiddenId, chatId)))
  if (hasOptedOut(instanceId, hiddenId) && adicionarNumeroNaBlacklist(numberOf(chatId), instanceId))
    removeFromBlacklist(numberOf(hiddenId), instanceId)
})

/** Where he has a record under his number as well, the one counts that has come further: its end was his own wish. */
function withNumber(records: readonly FollowUpRecord[], hiddenId: string, chatId: string): readonly FollowUpRecord[] {
  const hidden = records.find(({ numero }) => numero === hiddenId)
  if (!hidden) return records
  const numbered = records.find(({ numero }) => numero === chatId)
  const kept = numbered && numbered.etapa >= hidden.etapa ? numbered : { ...hidden, numero: chatId }
  return records.flatMap(record => (record === hidden ? kept : record === numbered ? [] : record))
}
