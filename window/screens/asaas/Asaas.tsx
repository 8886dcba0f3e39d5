import { Text, Title } from '@mantine/core'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingSwitch, SettingText } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import classes from '../../ui/panel.module.css'

/** The shop's account at the billing service, and the words with which customers ask for their invoices. */
export default function Asaas() {
  const translate = useTranslate()
  const isOn = useSetting('ASAAS') === true
  const hasKey = useSetting('ASAAS_KEY').trim() !== ''
  const isByModel = useSetting('INTENCAO_ASAAS_COM_IA') === true
  return (
    <>
      <Title order={1} size="h2" mb="xs">
        {translate('app.asaas')}
      </Title>
      <Text mb="lg">{translate('asaasT.instrucoes')}</Text>
      <div className={classes.columns}>
        <section className={classes.fields}>
          <SettingSwitch
            setting="ASAAS"
            label={translate('asaasT.ativarIntegracao')}
            description={translate('asaasT.mensagemAtivacao')}
          />
          <SettingText
            setting="ASAAS_KEY"
            secret
            label={translate('asaasT.chaveApiAsaas')}
            description={
              isOn && !hasKey ? <Missing>{translate('billing.noKey')}</Missing> : translate('asaasT.avisoApiAsaas')
            }
            placeholder={translate('asaasT.mensagemApiAsaas')}
          />
          <Text size="sm" c="dimmed">
            {translate('asaasT.instrucoes2')}
          </Text>
          <Text size="sm">{translate('billing.anyone')}</Text>
        </section>
        <section className={classes.fields}>
          <Title order={2} size="h4">
            {translate('asaasT.configIntencao')}
          </Title>
          <SettingText
            setting="INTENCAO_ASAAS"
            trimmed
            label={translate('asaasT.intencaoPrincipal')}
            description={translate('asaasT.mensagemIntencaoP')}
            placeholder={translate('asaasT.descricaoPagamento')}
          />
          <SettingSwitch
            setting="INTENCAO_ASAAS_COM_IA"
            label={translate('asaasT.iaIntecaoAsaas')}
            description={translate('asaasT.mensagemIAIntencaoAsaas')}
          />
          {!isByModel && <Text size="sm">{translate('notices.exact')}</Text>}
        </section>
      </div>
    </>
  )
}
