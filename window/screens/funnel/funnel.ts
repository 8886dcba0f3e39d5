import { useState } from 'react'
import { type FollowUpRecord, funnelStages } from '../../../shared/followups.ts'
import { useAccountData, useDashboard } from '../../dashboard/index.ts'
import { translate } from '../../i18n/index.ts'
import { call, send } from '../../shell.ts'
import { toast } from '../../ui/toast.ts'
import { isSame } from './customers.ts'

type Records = readonly FollowUpRecord[]

/** The selected account's funnel, and what its owner does with it. His last edit shows until the list comes anew. */
export function useFunnel() {
  const instanceId = useDashboard(state => state.selectedInstance)
  const received = useAccountData('load_followup', 'load_followup_reply')
  const [edit, setEdit] = useState<{ received: Records; records: Records }>()
  const records = edit && edit.received === received ? edit.records : received

  async function save(channel: 'alterar_followUp' | 'excluir_followUp', edited: FollowUpRecord[], done: string) {
    if (received) setEdit({ received, records: edited })
    const answer = await call(channel, { instanceId, followUpData: edited }).catch(() => undefined)
    send('load_followup', instanceId)
    if (answer?.success) toast.success(done)
    else toast.error(translate('funnel.notSaved'))
  }

  return {
    records,
    changeFollowUpStatus(customer: FollowUpRecord, status: FollowUpRecord['status']) {
      const changes = { status, etapa: funnelStages.indexOf(status) }
      const listed = records ?? []
      // He may have left the list while the owner was choosing.
      const all = listed.some(record => isSame(record, customer)) ? listed : [...listed, customer]
      const edited = all.map(record => (isSame(record, customer) ? { ...record, ...changes } : record))
      return save('alterar_followUp', edited, translate('funnel.changed'))
    },
    remove(customer: FollowUpRecord) {
      const edited = (records ?? []).filter(record => !isSame(record, customer))
      return save('excluir_followUp', edited, translate('funnel.removed'))
    },
  }
}
