import { Button, Loader, Text } from '@mantine/core'
import { connectWhatsApp, useConnection } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'
import { Dialog } from './Dialog.tsx'
import classes from './QrDialog.module.css'

const steps = ['pairing.openWhatsApp', 'pairing.openMenu', 'pairing.linkDevice', 'pairing.scanCode'] as const

export function QrDialog() {
  const translate = useTranslate()
  const { status, qrCode } = useConnection()
  // Codes end when nobody scans them.
  const isOver = status === 'close'
  const awaited = isOver ? 'pairing.expired' : 'qrcodeDialog.aguardandoQR'
  return (
    <Dialog name="qr-code" title={translate('qrcodeDialog.conectarWhatsApp')} size="xl">
      <div className={classes.content}>
        <ol className={classes.steps}>
          {steps.map(step => (
            <li key={step}>{translate(step)}</li>
          ))}
        </ol>
        <div className={classes.pairing} role="status">
          <Text size="sm">{translate(qrCode ? 'qrcodeDialog.escaneieMsg' : awaited)}</Text>
          {qrCode ? (
            <img className={classes.code} src={qrCode} alt="QR Code" />
          ) : (
            <div className={classes.code}>
              {isOver ? <Button onClick={connectWhatsApp}>{translate('pairing.newCode')}</Button> : <Loader />}
            </div>
          )}
        </div>
      </div>
    </Dialog>
  )
}
