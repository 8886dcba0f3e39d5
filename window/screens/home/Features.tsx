import { Title } from '@mantine/core'
import { useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { isOn, SettingSwitch } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { FixedPdfAnswer } from './FixedPdfAnswer.tsx'
import classes from './Home.module.css'
import { lacks } from './lacks.ts'

/** What the assistant does in the chats of an account. */
const groups = [
  {
    heading: 'features.audience',
    features: [
      { setting: 'LISTA_RESPONDER', label: 'inicioT.listaVip' },
      { setting: 'LISTA_EXCLUSAO', label: 'inicioT.listaDeExclusao' },
    ],
  },
  {
    heading: 'features.conversation',
    features: [
      { setting: 'RESPOSTA_FIXA_PDF', label: 'features.fixedPdf' },
      { setting: 'AGENDAMENTO_FLAG', label: 'inicioT.agendamento' },
      { setting: 'LISTA_ARQUIVOS', label: 'inicioT.listadearquivos' },
      { setting: 'MODO_CAMPANHA', label: 'inicioT.modocampanha' },
      { setting: 'QUEBRAR_MENSAGENS', label: 'inicioT.quebrarMensagens' },
      { setting: 'FLUXO_ATIVO', label: 'flows.title' },
    ],
  },
  {
    heading: 'features.initiative',
    features: [
      { setting: 'FOLLOW_UP', label: 'inicioT.followUp' },
      { setting: 'ANALYTICS_HABILITADO', label: 'analyticsInsights.titulo' },
      { setting: 'RESUMO_HABILITADO', label: 'inicioT.resumoconversa' },
      { setting: 'DISPARO_INTELIGENTE_ATIVO', label: 'campaigns.title' },
    ],
  },
  {
    heading: 'features.application',
    features: [{ setting: 'AUTO_CONNECT_WHATSAPP', label: 'inicioT.autoConectarWhatsapp' }],
  },
] as const

export function Features() {
  const translate = useTranslate()
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('inicioT.recursosdaconversa')}
      </Title>
      {groups.map(({ heading, features }) => (
        <div key={heading} className={`${classes.group} ${classes.switches}`}>
          <Title order={3} size="h6">
            {translate(heading)}
          </Title>
          {features.map(({ setting, label }) => (
            <div key={setting}>
              <SettingSwitch
                setting={setting}
                label={translate(label)}
                description={<Description setting={setting} />}
              />
              {setting === 'RESPOSTA_FIXA_PDF' && <FixedPdfAnswer />}
            </div>
          ))}
        </div>
      ))}
    </section>
  )
}

type Feature = (typeof groups)[number]['features'][number]['setting']

/** What a feature does, or what it lacks to do it, with the way there. */
function Description({ setting }: { setting: Feature }) {
  const translate = useTranslate()
  const { screen, missing } = lacks[setting] ?? {}
  const lack = useSettings(settings => isOn(settings[setting]) && missing?.(settings))
  if (!lack || !screen) return translate(`features.${setting}`)
  return <Missing screen={screen}>{translate(lack)}</Missing>
}
