import { Title } from '@mantine/core'
import { useCallback, useRef } from 'react'
import type { CampaignRecord } from '../../../shared/campaigns.ts'
import { editInForm, useAccountData, useForm } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch } from '../../ui/fields/index.ts'
import { CampaignEditor } from './CampaignEditor.tsx'
import { CampaignList } from './CampaignList.tsx'
import classes from './campaigns.module.css'
import { campaignForm, formOf } from './form.ts'
import { Options } from './Options.tsx'

/** One text to many customers: how the campaigns stand, and below them a new one. */
export default function Campaigns() {
  const translate = useTranslate()
  const campaigns = useAccountData('LOAD_CAMPANHAS', 'LOAD_CAMPANHAS_reply')
  const message = useRef<HTMLTextAreaElement>(null)
  const form = useForm(campaignForm)
  // A campaign that is gone is edited no more; what was typed stays.
  const edited = campaigns?.find(({ id }) => id === form.id)

  const edit = useCallback(async (campaign: CampaignRecord) => {
    if (await editInForm(campaignForm, formOf(campaign))) message.current?.focus()
  }, [])

  return (
    <div className={classes.campaigns}>
      <header>
        <Title order={1} size="h2" mb="sm">
          {translate('campaigns.heading')}
        </Title>
        <FeatureSwitch setting="DISPARO_INTELIGENTE_ATIVO" />
      </header>
      {campaigns && <CampaignList campaigns={campaigns} edited={edited} onEdit={edit} />}
      <CampaignEditor form={form} edited={edited} messageRef={message} />
      <Options isWriting={[form, ...(campaigns ?? [])].some(({ tipo }) => tipo === 'ia')} />
    </div>
  )
}
