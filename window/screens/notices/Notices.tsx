import { Text, Title } from '@mantine/core'
import { intents, isSought } from '../../../shared/intents.ts'
import { useSetting, useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { isOn, SettingSwitch, SettingText } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { Intents } from './Intents.tsx'
import classes from './notices.module.css'
import { StaffNumbers } from './StaffNumbers.tsx'

const events = [
  { setting: 'FUNIL_FOLLOWUP', label: 'resumoConversaT.funilFollowUp' },
  { setting: 'EVENTO_COMPROU', label: 'resumoConversaT.eventoComprou' },
  { setting: 'EVENTO_OPT_OUT', label: 'resumoConversaT.eventoOptOut' },
] as const

/** Its label names one calendar, and it counts for both; of new appointments at Tavrel another switch decides as well. */
function BookingSwitch() {
  const translate = useTranslate()
  const isTavrel = useSetting('TIPO_CALENDARIO') === 'tavrel'
  const isHeard = isOn(useSetting('AGENDAMENTO_GOOGLE_CALENDAR'))
  const hearsOfNew = useSetting('RESUMO_HABILITADO') === true
  const help =
    isHeard && !hearsOfNew ? <Missing>{translate('notices.noNewBookings')}</Missing> : translate('notices.tavrelToo')
  return (
    <SettingSwitch
      setting="AGENDAMENTO_GOOGLE_CALENDAR"
      label={translate('resumoConversaT.agendamentoCalendar')}
      description={isTavrel && help}
    />
  )
}

/** Who of the shop hears over WhatsApp what customers do and want. */
export default function Notices() {
  const translate = useTranslate()
  const seeksIntents = useSettings(
    settings => settings.RESUMO_HABILITADO && intents.some(intent => isSought(settings, intent)),
  )
  const tellsOfEvents = useSettings(
    settings => isOn(settings.AGENDAMENTO_GOOGLE_CALENDAR) || events.some(({ setting }) => isOn(settings[setting])),
  )
  const hasAnswer = useSetting('MENSAGEM_NOTIFICACAO').trim() !== ''
  return (
    <div className={classes.notices}>
      <Title order={1} size="h2">
        {translate('app.resumoconversa')}
      </Title>
      <div className={classes.columns}>
        <StaffNumbers areNeeded={seeksIntents || tellsOfEvents} />
        <section className={classes.panel}>
          <Title order={2} size="h4">
            {translate('resumoConversaT.configEventosNotificacoes')}
          </Title>
          <Text size="sm">{translate('resumoConversaT.instrucoes')}</Text>
          <div>
            <BookingSwitch />
            {events.map(({ setting, label }) => (
              <SettingSwitch key={setting} setting={setting} label={translate(label)} />
            ))}
          </div>
        </section>
      </div>
      <Intents />
      <section className={classes.panel}>
        <SettingText
          setting="MENSAGEM_NOTIFICACAO"
          lines={2}
          label={translate('resumoConversaT.mensagemNotificacao')}
          description={
            seeksIntents && !hasAnswer ? (
              <Missing>{translate('notices.noMessage')}</Missing>
            ) : (
              translate('notices.messageHelp')
            )
          }
          placeholder={translate('notices.messageExample')}
        />
        <div>
          <SettingSwitch
            setting="ASSISTENTE_AO_SOLICITAR_RESUMO"
            label={translate('resumoConversaT.desativarAssistenteAoEnviarNotificacao')}
            description={translate('notices.pauseHelp')}
          />
          {/* Its name says the opposite of what it does. */}
          <SettingSwitch
            setting="IA_DESATIVADA"
            label={translate('resumoConversaT.iaNoEnvioDaNotificacao')}
            description={translate('notices.summaryHelp')}
          />
        </div>
      </section>
    </div>
  )
}
