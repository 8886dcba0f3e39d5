import { useSetting } from '../../dashboard/index.ts'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import { Missing } from '../Missing.tsx'
import { isOn, SettingSwitch } from './SettingSwitch.tsx'

/** What the features are called that have a screen of their own. */
const names = {
  LISTA_RESPONDER: 'inicioT.listaVip',
  LISTA_EXCLUSAO: 'inicioT.listaDeExclusao',
  LISTA_ARQUIVOS: 'inicioT.listadearquivos',
  AGENDAMENTO_FLAG: 'inicioT.agendamento',
  FLUXO_ATIVO: 'flows.title',
  FOLLOW_UP: 'inicioT.followUp',
  ANALYTICS_HABILITADO: 'analyticsInsights.titulo',
  RESUMO_HABILITADO: 'app.resumoconversa',
  DISPARO_INTELIGENTE_ATIVO: 'campaigns.title',
} as const

interface Props {
  setting: keyof typeof names
  /** What keeps it from its work while it is on. */
  missing?: TextKey | false
}

/** The main switch of a feature on its own screen. */
export function FeatureSwitch({ setting, missing }: Props) {
  const translate = useTranslate()
  const lack = isOn(useSetting(setting)) && missing
  return (
    <SettingSwitch
      setting={setting}
      label={translate('features.turnOn', { feature: translate(names[setting]) })}
      description={lack ? <Missing>{translate(lack)}</Missing> : translate(`features.${setting}`)}
    />
  )
}
