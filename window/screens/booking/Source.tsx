import { changeSettings, useSetting, useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { helpBelow, Segments, SettingSwitch, SettingText } from '../../ui/fields/index.ts'
import classes from './booking.module.css'
import { GoogleAccounts } from './GoogleAccounts.tsx'
import { ServiceAccounts } from './ServiceAccounts.tsx'

/** Which calendar takes the appointments, and what makes the assistant offer one. */
export function Source({ isGoogle }: { isGoogle: boolean }) {
  const translate = useTranslate()
  return (
    <section className={classes.source}>
      <div className={classes.group}>
        <Segments
          label={translate('agendamentoT.tipoCalendario')}
          value={isGoogle ? 'google' : 'tavrel'}
          options={[
            { value: 'google', label: translate('agendamentoT.googleCalendar') },
            { value: 'tavrel', label: translate('agendamentoT.tavrel') },
          ]}
          onChoose={type => changeSettings({ TIPO_CALENDARIO: type as 'google' | 'tavrel' })}
        />
        {isGoogle ? <GoogleAccounts /> : <ServiceAccounts />}
      </div>
      <div className={classes.and}>{translate('agendamentoT.e')}</div>
      <Trigger />
    </section>
  )
}

function Trigger() {
  const translate = useTranslate()
  const hasAi = useSetting('AGENDAMENTO_COM_IA') === true
  const isMissing = useSettings(
    ({ AGENDAMENTO_FLAG, PALAVRA_CHAVE }) => AGENDAMENTO_FLAG && !hasAi && !PALAVRA_CHAVE.trim(),
  )
  return (
    <div className={classes.group}>
      <SettingText
        setting="PALAVRA_CHAVE"
        label={translate('agendamentoT.palavraChaveAgendamento')}
        description={!isMissing && translate(hasAi ? 'booking.keywordIdle' : 'booking.keywordHelp')}
        placeholder={translate('booking.keywordExample')}
        error={isMissing && translate('booking.noKeyword')}
        inputWrapperOrder={helpBelow}
      />
      <SettingSwitch setting="AGENDAMENTO_COM_IA" label={translate('agendamentoT.usarIAParaAgendamento')} />
    </div>
  )
}
