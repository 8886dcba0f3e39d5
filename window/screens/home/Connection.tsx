import { Button, Text, Title } from '@mantine/core'
import { IconSelector } from '@tabler/icons-react'
import {
  accountName,
  connectWhatsApp,
  disconnectWhatsApp,
  hasEngine,
  openDialog,
  useConnection,
  useDashboard,
  useSettings,
} from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import classes from './Connection.module.css'
import { ConnectionPicture } from './ConnectionPicture.tsx'

export function Connection() {
  const translate = useTranslate()
  const { phase } = useConnection()
  const selected = useDashboard(state => state.selectedInstance)
  const isReady = useSettings(hasEngine)
  const connected = phase === 'connected'
  const wantsOwner = phase === 'disconnected' || phase === 'pairing'
  const connect = () => (isReady ? connectWhatsApp() : openDialog('engine-missing'))
  return (
    <section className={classes.connection}>
      <ConnectionPicture phase={phase} />
      <div className={classes.state} role="status">
        <Title order={1} size="h2" textWrap="balance">
          {translate(connected ? 'inicioT.conectadoAoWhatsApp' : 'inicioT.desconectadoDoWhatsApp')}
        </Title>
        <Text c="dark.1">{translate(wantsOwner && !isReady ? 'inicioT.alertWhatsappIA' : `connection.${phase}`)}</Text>
      </div>
      <div className={classes.actions}>
        <Button
          // A button of its own for each: the focus and a hasty second click on one never reach the other.
          key={connected ? 'disconnect' : 'connect'}
          size="md"
          variant={wantsOwner && isReady ? 'filled' : 'default'}
          data-dimmed={(!connected && !isReady) || undefined}
          onClick={connected ? disconnectWhatsApp : connect}
        >
          {translate(connected ? 'inicioT.desconectarWhatsApp' : 'inicioT.conectarWhatsApp')}
        </Button>
        <Button
          variant="subtle"
          color="gray"
          title={accountName(selected)}
          rightSection={<IconSelector size={16} aria-hidden />}
          onClick={() => openDialog('accounts')}
        >
          <span className={classes.account}>
            {translate('inicioT.contaSelecionada')}: {accountName(selected)}
          </span>
        </Button>
      </div>
    </section>
  )
}
