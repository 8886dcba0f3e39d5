import { Button, Title } from '@mantine/core'
import { IconSelector } from '@tabler/icons-react'
import { accountName } from '../../../shared/instances.ts'
import {
  connectWhatsApp,
  disconnectWhatsApp,
  hasEngine,
  openDialog,
  useConnection,
  useDashboard,
  useSettings,
  waitsForOwner,
} from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { UnreachedSystems } from '../../ui/UnreachedSystems.tsx'
import { AfterRestart } from './AfterRestart.tsx'
import { Answering } from './Answering.tsx'
import { ClosedServices } from './ClosedServices.tsx'
import classes from './Connection.module.css'
import { ConnectionPicture } from './ConnectionPicture.tsx'
import { Guessers } from './Guessers.tsx'
import { HurdleButton, isSilencing, useHurdle } from './hurdles.tsx'
import { Refusals } from './Refusals.tsx'
import { SharedPhone } from './SharedPhone.tsx'

/** Whether the shop's customers are answered; if not, the owner's next step is the brightest thing here. */
export function Connection() {
  const translate = useTranslate()
  const { phase } = useConnection()
  const hurdle = useHurdle(phase)
  const selected = useDashboard(state => state.selectedInstance)
  const isReady = useSettings(hasEngine)
  const isConnected = phase === 'connected'
  const isNextStep = !hurdle && (waitsForOwner(phase) || phase === 'pairing')
  const connect = () => (isReady ? connectWhatsApp() : openDialog('engine-missing'))
  return (
    <section className={classes.connection}>
      <ConnectionPicture phase={phase} isSilent={isSilencing(hurdle)} />
      <div className={classes.state}>
        <div role="status">
          <Title order={1} size="h2" textWrap="balance">
            {translate(isConnected ? 'inicioT.conectadoAoWhatsApp' : 'inicioT.desconectadoDoWhatsApp')}
          </Title>
          <Answering phase={phase} hurdle={hurdle} />
          <SharedPhone />
          <Refusals />
          <UnreachedSystems />
          <ClosedServices />
          <Guessers />
        </div>
        {hurdle && <HurdleButton hurdle={hurdle} />}
        {isConnected && !hurdle && <AfterRestart />}
      </div>
      <div className={classes.actions}>
        <Button
          // A button of its own for each: the focus and a hasty second click on one never reach the other.
          key={isConnected ? 'disconnect' : 'connect'}
          size="md"
          variant={isNextStep ? 'filled' : 'default'}
          data-dimmed={(!isConnected && !isReady) || undefined}
          onClick={isConnected ? disconnectWhatsApp : connect}
        >
          {translate(isConnected ? 'inicioT.desconectarWhatsApp' : 'inicioT.conectarWhatsApp')}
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
