import { Button, Text, Title } from '@mantine/core'
import { IconSelector } from '@tabler/icons-react'
import { accountName } from '../../../shared/instances.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { isOfAssistant } from '../../../shared/troubles.ts'
import {
  connectWhatsApp,
  disconnectWhatsApp,
  type Hurdle,
  hasEngine,
  isUnsaved,
  openDialog,
  useConnection,
  useDashboard,
  useSavedSettings,
  useSettings,
  waitsForOwner,
} from '../../dashboard/index.ts'
import { formatMoment, useTranslate } from '../../i18n/index.ts'
import classes from './Connection.module.css'
import { ConnectionPicture } from './ConnectionPicture.tsx'
import { HurdleButton, hasStep, useHurdle } from './hurdles.tsx'
import { hasNumbers } from './lacks.ts'

/** Whether the shop's customers are answered; if not, the owner's next step is the brightest thing here. */
export function Connection() {
  const translate = useTranslate()
  const connection = useConnection()
  const hurdle = useHurdle()
  const selected = useDashboard(state => state.selectedInstance)
  const isReady = useSettings(hasEngine)
  const isConnected = connection.status === 'open'
  // The top bar is bright as long as there is something to save.
  const isSaved = !useDashboard(isUnsaved)
  const isNextStep = isSaved && !hasStep(hurdle) && waitsForOwner(connection)
  const connect = () => (isReady ? connectWhatsApp() : openDialog('engine-missing'))
  return (
    <section className={classes.connection}>
      <ConnectionPicture
        status={hurdle && !isConnected ? 'close' : connection.status}
        isSilent={isOfAssistant(hurdle)}
      />
      <div className={classes.state}>
        <div role="status">
          <Title order={1} size="h2" textWrap="balance">
            {translate(isConnected ? 'inicioT.conectadoAoWhatsApp' : 'inicioT.desconectadoDoWhatsApp')}
          </Title>
          <Situation hurdle={hurdle} />
        </div>
        {hasStep(hurdle) && <HurdleButton hurdle={hurdle} isNextStep={isSaved} />}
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

/** One sentence: what is in the way, or else how things go. */
function Situation({ hurdle }: { hurdle?: Hurdle }) {
  const translate = useTranslate()
  const connection = useConnection()
  const list = useSavedSettings(vipList)
  // Until the shop is connected, the bright button to save says it all.
  const isToldAbove = hurdle === 'unsaved' && connection.status !== 'open'
  if (hurdle && !isToldAbove)
    return <Text>{translate(`hurdles.${hurdle}`, { until: formatMoment(connection.until) })}</Text>
  if (connection.status === 'open') {
    return <Text c="dark.1">{list ? translate('answering.vips', { list }) : translate('answering.everyone')}</Text>
  }
  return <Text c="dark.1">{translate(waitsForOwner(connection) ? 'connection.close' : 'connection.connecting')}</Text>
}

/** The list whose numbers alone are answered; an empty one excludes nobody. */
function vipList(saved: InstanceSettings): string | undefined {
  const { LISTA_RESPONDER, SOMENTE_RESPONDER, LISTA_SELECIONADA_RESPONDER: name } = saved
  return LISTA_RESPONDER === 'habilitada' && hasNumbers(SOMENTE_RESPONDER, name) ? name : undefined
}
