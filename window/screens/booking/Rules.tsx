import { Title } from '@mantine/core'
import { forbidsAnother } from '../../../shared/limits.ts'
import { changeSettings, useSetting, useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingSwitch, SettingText, TimeField } from '../../ui/fields/index.ts'
import classes from './booking.module.css'
import { Limit } from './Limit.tsx'
import { lengthOf } from './times.ts'

/** What a customer may book: how soon, how far ahead, for how long and how often. */
export function Rules({ isGoogle }: { isGoogle: boolean }) {
  const translate = useTranslate()
  const hasPauses = useSettings(({ AGENDAMENTOS_SIMULTANEOS }) => forbidsAnother(AGENDAMENTOS_SIMULTANEOS))
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('agendamentoT.configuracoesAgendamento')}
      </Title>
      <SettingSwitch
        setting={isGoogle ? 'HABILITAR_MEET' : 'DIRECIONAR_AGENDAMENTOS_PARA_TAVREL'}
        label={translate(isGoogle ? 'agendamentoT.habilitarMeet' : 'agendamentoT.direcionarOsAgendamentosParaO')}
      />
      <Limit setting="TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO" />
      <Limit setting="DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO" />
      {isGoogle && <Length />}
      <Limit setting="AGENDAMENTOS_SIMULTANEOS" description={translate('booking.anotherHelp')} />
      <SettingText setting="NOME_PADRAO_AGENDAMENTO" label={translate('agendamentoT.nomePadraoAgendamento')} />
      {hasPauses && <Limit setting="PAUSA_ENTRE_AGENDAMENTOS" description={translate('booking.pauseHelp')} />}
    </section>
  )
}

function Length() {
  const translate = useTranslate()
  const length = useSetting('DURACAO_AGENDAMENTO')
  return (
    <TimeField
      label={translate('agendamentoT.duracaoAgendamento')}
      value={length || '01:00'}
      read={lengthOf}
      onChange={time => changeSettings({ DURACAO_AGENDAMENTO: time })}
    />
  )
}
