import { Button, Text, Title } from '@mantine/core'
import {
  accountName,
  connectWhatsApp,
  disconnectWhatsApp,
  openDialog,
  useConnection,
  useDashboard,
} from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { ConnectionPicture } from './ConnectionPicture.tsx'
import classes from './Home.module.css'

export default function Home() {
  const translate = useTranslate()
  const { phase } = useConnection()
  const selected = useDashboard(state => state.selectedInstance)
  const connected = phase === 'connected'
  const wantsOwner = phase === 'disconnected' || phase === 'pairing'
  return (
    <div className={classes.connection}>
      <ConnectionPicture phase={phase} />
      <div role="status">
        <Title order={1} textWrap="balance">
          {translate(connected ? 'inicioT.conectadoAoWhatsApp' : 'inicioT.desconectadoDoWhatsApp')}
        </Title>
        <Text c="dimmed">{translate(`connection.${phase}`)}</Text>
      </div>
      <Button
        // A button of its own for each: the focus and a hasty second click on one never reach the other.
        key={connected ? 'disconnect' : 'connect'}
        size="md"
        variant={wantsOwner ? 'filled' : 'default'}
        onClick={connected ? disconnectWhatsApp : connectWhatsApp}
      >
        {translate(connected ? 'inicioT.desconectarWhatsApp' : 'inicioT.conectarWhatsApp')}
      </Button>
      <Button variant="subtle" color="gray" onClick={() => openDialog('accounts')}>
        {translate('inicioT.contaSelecionada')}: {accountName(selected)}
      </Button>
    </div>
  )
}
