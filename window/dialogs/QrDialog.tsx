import { Button, Loader, Text } from '@mantine/core'
import { type ConnectionPhase, connectWhatsApp, useConnection } from '../dashboard/index.ts'
import { formatMoment, type TextKey, useTranslate } from '../i18n/index.ts'
import { Dialog } from './Dialog.tsx'
import classes from './QrDialog.module.css'

const steps = ['pairing.openWhatsApp', 'pairing.openMenu', 'pairing.linkDevice', 'pairing.scanCode'] as const

const captions: Partial<Record<ConnectionPhase, TextKey>> = {
  pairing: 'qrcodeDialog.escaneieMsg',
  finishing: 'pairing.connecting',
  unscanned: 'connection.unscanned',
  loggedOut: 'connection.unscanned',
}

export function QrDialog() {
  const translate = useTranslate()
  const { phase, qrCode, until } = useConnection()
  const isOver = phase === 'unscanned' || phase === 'loggedOut'
  return (
    <Dialog name="qr-code" title={translate('qrcodeDialog.conectarWhatsApp')} size="xl">
      <div className={classes.content}>
        <ol className={classes.steps}>
          {steps.map(step => (
            <li key={step}>{translate(step)}</li>
          ))}
        </ol>
        <div className={classes.pairing} role="status">
          <Text size="sm">{translate(captions[phase] ?? 'qrcodeDialog.aguardandoQR')}</Text>
          {qrCode && <img className={classes.code} src={qrCode} alt="QR Code" />}
          {isOver && (
            <div className={classes.code}>
              <Button onClick={connectWhatsApp}>{translate('pairing.newCode')}</Button>
            </div>
          )}
          {!qrCode && !isOver && (
            <div className={classes.code}>
              <Loader />
              <Text size="sm" c="dimmed">
                {translate(`connection.${phase}`, { until: formatMoment(until) })}
              </Text>
            </div>
          )}
        </div>
      </div>
    </Dialog>
  )
}
