import { type FollowUpRecord, funnelStages } from '../../../shared/followups.ts'
import { useAccountData, useDashboard } from '../../dashboard/index.ts'
import { translate } from '../../i18n/index.ts'
import { call } from '../../shell.ts'
import { toast } from '../../ui/toast.ts'

/** The selected account's funnel, and what its owner does with it. */
export function useFunnel() {
  const instanceId = useDashboard(state => state.selectedInstance)
  const records = useAccountData('load_followup', 'load_followup_reply')

  async function save(channel: 'alterar_followUp' | 'excluir_followUp', followUpData: FollowUpRecord[], done: string) {
    const answer = await call(channel, { instanceId, followUpData, base: records }).catch(() => undefined)
    if (answer?.success) toast.success(done)
    else toast.error(translate('funnel.notSaved'))
  }

  return {
    records,
    changeFollowUpStatus({ numero }: FollowUpRecord, status: FollowUpRecord['status']) {
      const changes = { status, etapa: funnelStages.indexOf(status) }
      const edited = (records ?? []).map(record => (record.numero === numero ? { ...record, ...changes } : record))
      return save('alterar_followUp', edited, translate('funnel.changed'))
    },
    remove({ numero }: FollowUpRecord) {
      const edited = (records ?? []).filter(record => record.numero !== numero)
      return save('excluir_followUp', edited, translate('funnel.removed'))
    },
  }
}
