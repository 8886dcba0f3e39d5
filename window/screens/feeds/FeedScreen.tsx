import { Text, Title } from '@mantine/core'
import { use } from 'react'
import { changeSettings, useConnection } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { service, TokenField } from '../../ui/feeds/index.ts'
import { SettingSwitch } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import classes from './feeds.module.css'

const profiles = {
  reminders: { texts: 'tavrelNotifications', isOn: 'TAVREL_ATIVO', token: 'TAVREL_TOKEN' },
  orders: { texts: 'morvaneNotifications', isOn: 'MORVANE_ATIVO', token: 'MORVANE_TOKEN' },
} as const

const notes = ['infoTokenUnico', 'infoUsoToken', 'infoNotificacoesAtivas'] as const

/** What one of the maker's other products has sent to customers over WhatsApp. */
export function FeedScreen({ feed }: { feed: keyof typeof profiles }) {
  const translate = useTranslate()
  const { texts, isOn, token } = profiles[feed]
  const isConnected = useConnection().status === 'open'
  return (
    <div className={classes.feed}>
      <header>
        <Title order={1} size="h2" mb="xs">
          {translate(`${texts}.titulo`)}
        </Title>
        <Text>{translate(`${texts}.descricao`)}</Text>
      </header>
      {use(service) ? (
        <section className={classes.panel}>
          <SettingSwitch
            setting={isOn}
            disabled={!isConnected}
            label={translate(`${texts}.ativarNotificacoes`)}
            description={translate(`${texts}.${isConnected ? 'habilitarDescricao' : 'conectarWhatsappPrimeiro'}`)}
          />
          <TokenField
            feed={feed}
            label={translate(`${texts}.tokenAcesso`)}
            texts={{
              checking: translate(`${texts}.verificandoToken`),
              invitation: translate(`${texts}.gerarTokenDescricao`),
              create: translate(`${texts}.gerarToken`),
              copy: translate(`${texts}.copiarToken`),
            }}
            onCreate={(created, instanceId) =>
              changeSettings(settings => ({ [token]: created, [isOn]: settings[isOn] === true }), instanceId)
            }
          />
        </section>
      ) : (
        <Missing>{translate('feeds.noService')}</Missing>
      )}
      <section>
        <Title order={2} size="h4">
          {translate(`${texts}.informacoesImportantes`)}
        </Title>
        <ul>
          {notes.map(note => (
            <li key={note}>{translate(`${texts}.${note}`)}</li>
          ))}
        </ul>
      </section>
    </div>
  )
}
