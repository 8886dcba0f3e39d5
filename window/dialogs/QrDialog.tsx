import { Loader, Text } from '@mantine/core'
import { useConnection } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'
import { Dialog } from './Dialog.tsx'
import classes from './QrDialog.module.css'

const steps = ['pairing.openWhatsApp', 'pairing.openMenu', 'pairing.linkDevice', 'pairing.scanCode'] as const

export function QrDialog() {
  const translate = useTranslate()
  const { phase, qrCode } = useConnection()
  const waitsFor = phase === 'finishing' ? 'pairing.connecting' : 'qrcodeDialog.aguardandoQR'
  return (
    <Dialog name="qr-code" title={translate('qrcodeDialog.conectarWhatsApp')} size="xl">
      <div className={classes.content}>
        <ol className={classes.steps}>
          {steps.map(step => (
            <li key={step}>{translate(step)}</li>
          ))}
        </ol>
        <div className={classes.pairing} role="status">
          <Text size="sm">{translate(qrCode ? 'qrcodeDialog.escaneieMsg' : waitsFor)}</Text>
          {qrCode ? (
            <img className={classes.code} src={qrCode} alt="QR Code" />
          ) : (
            <div className={classes.code}>
              <Loader />
              <Text size="sm" c="dimmed">
                {translate(`connection.${phase}`)}
              </Text>
            </div>
          )}
        </div>
      </div>
    </Dialog>
  )
}
