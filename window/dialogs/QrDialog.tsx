import { Loader, Modal, Text } from '@mantine/core'
import { closeQrDialog, useConnection, useDashboard } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'
import classes from './QrDialog.module.css'

const steps = ['pairing.openWhatsApp', 'pairing.openMenu', 'pairing.linkDevice', 'pairing.scanCode'] as const

export function QrDialog() {
  const translate = useTranslate()
  const opened = useDashboard(state => state.qrDialogOpen)
  const { phase, qrCode } = useConnection()
  const waitsFor = phase === 'finishing' ? 'pairing.connecting' : 'qrcodeDialog.aguardandoQR'
  return (
    <Modal opened={opened} onClose={closeQrDialog} title={translate('qrcodeDialog.conectarWhatsApp')} size="xl">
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
    </Modal>
  )
}
