import { Title } from '@mantine/core'
import { useCallback, useRef, useState } from 'react'
import type { CampaignRecord } from '../../../shared/campaigns.ts'
import { useAccountData, useDashboard } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch } from '../../ui/fields/index.ts'
import { CampaignEditor } from './CampaignEditor.tsx'
import { CampaignList } from './CampaignList.tsx'
import classes from './campaigns.module.css'
import { type CampaignForm, emptyForm, formOf } from './form.ts'
import { Options } from './Options.tsx'
import { useSavedSwitch } from './Timing.tsx'

/** One text to many customers: how the campaigns stand, and below them a new one. */
export default function Campaigns() {
  const translate = useTranslate()
  const instanceId = useDashboard(state => state.selectedInstance)
  const isSavedOn = useSavedSwitch()
  const campaigns = useAccountData('LOAD_CAMPANHAS', 'LOAD_CAMPANHAS_reply')
  const message = useRef<HTMLTextAreaElement>(null)
  const [form, setForm] = useState(emptyForm)
  const [editing, setEditing] = useState<{ instanceId: string; id: number }>()
  // A campaign that is gone or another account's is edited no more; what was typed stays.
  const edited = editing?.instanceId === instanceId ? campaigns?.find(({ id }) => id === editing.id) : undefined

  const change = useCallback((changes: Partial<CampaignForm>) => setForm(current => ({ ...current, ...changes })), [])

  const edit = useCallback(
    (campaign: CampaignRecord) => {
      setEditing({ instanceId, id: campaign.id })
      setForm(formOf(campaign))
      message.current?.focus()
    },
    [instanceId],
  )

  /** While a long list was looked up, the owner may have begun to edit another campaign. */
  function end() {
    setEditing(current => (current === editing ? undefined : current))
    setForm(current => (current === form ? emptyForm : current))
  }

  return (
    <div className={classes.campaigns}>
      <header>
        <Title order={1} size="h2" mb="sm">
          {translate('campaigns.heading')}
        </Title>
        <FeatureSwitch setting="DISPARO_INTELIGENTE_ATIVO" off={isSavedOn ? 'campaigns.offUnsaved' : 'campaigns.off'} />
      </header>
      {campaigns && <CampaignList campaigns={campaigns} edited={edited} onEdit={edit} />}
      <CampaignEditor form={form} edited={edited} messageRef={message} onChange={change} onEnd={end} />
      <Options isWriting={[form, ...(campaigns ?? [])].some(({ tipo }) => tipo === 'ia')} />
    </div>
  )
}
