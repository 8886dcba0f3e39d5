import { Title } from '@mantine/core'
import { standardText } from '../../../shared/defaults.ts'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingDuration, SettingText } from '../../ui/fields/index.ts'
import classes from './Home.module.css'

/** When the assistant answers, when it leaves a chat to the owner, and what it says on such occasions. */
export function Replies() {
  const translate = useTranslate()
  const language = useSetting('LANG')
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('inicioT.configuracoesResposta')}
      </Title>
      <div className={classes.group}>
        <SettingText
          setting="MENSAGEM_PARA_ENVIAR_QUANDO_RECEBER_TIPO_DESCONHECIDO"
          lines={1}
          label={translate('inicioT.msgRespostaTiposDesconhecidos')}
          description={translate('replies.unreadable')}
        />
      </div>
      <div className={classes.group}>
        <Title order={3} size="h6">
          {translate('replies.waiting')}
        </Title>
        <SettingDuration
          setting="SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA"
          label={translate('inicioT.tempoEsperaResposta')}
          description={translate('replies.waitingHelp')}
          advice={translate('inicioT.avisoTempoEsperaResposta')}
        />
        <SettingDuration
          setting="TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS"
          label={translate('inicioT.tempoEsperaPrimeiraResposta')}
          description={translate('replies.firstHelp')}
          advice={translate('inicioT.avisoTempoEsperaResposta')}
        />
      </div>
      <div className={classes.group}>
        <Title order={3} size="h6">
          {translate('replies.takingOver')}
        </Title>
        <SettingDuration
          setting="HORAS_PARA_REATIVAR_IA"
          label={translate('inicioT.tempoInativacaoAposInteragir')}
          description={translate('replies.silenceHelp')}
        />
        <SettingText setting="GATILHO_DESATIVAR_IA" label={translate('inicioT.msgGatilhoDesativarIA')} />
        <SettingText
          setting="MENSAGEM_APOS_DESATIVAR_IA"
          label={translate('replies.afterOff')}
          // What is sent while the field is empty.
          placeholder={standardText('MENSAGEM_APOS_DESATIVAR_IA', language)}
        />
        <SettingText setting="GATILHO_ATIVAR_IA" label={translate('inicioT.msgGatilhoAtivarIA')} />
        <SettingText
          setting="MENSAGEM_APOS_ATIVAR_IA"
          label={translate('replies.afterOn')}
          placeholder={standardText('MENSAGEM_APOS_ATIVAR_IA', language)}
        />
      </div>
    </section>
  )
}
