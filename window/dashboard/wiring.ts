import { channels } from '../../shared/channels.ts'
import { setInterfaceLanguage } from '../i18n/index.ts'
import { on, send } from '../shell.ts'
import { afterStatus } from './connections.ts'
import { changeConnection, useDashboard } from './store.ts'

/** Listens to the main process for as long as the page lives, then asks for the selected instance. */
export function startDashboard(): void {
  on(channels.START_WHATS, ({ instanceId, qrCodeBase64 }) => {
    changeConnection(instanceId, () => ({ phase: 'pairing', qrCode: qrCodeBase64 }))
  })
  on(channels.STATUS_UPDATE, ({ instanceId, status }) => {
    changeConnection(instanceId, connection => afterStatus(connection, status))
    if (status === 'open') closeQrDialog()
  })
  on(channels.GET_INSTANCE_LIST_REPLY, instances => useDashboard.setState({ instances }))
  on(channels.LOAD_SETTINGS_REPLY, (settings, instanceId) => {
    if (!settings || instanceId !== useDashboard.getState().selectedInstance) return
    useDashboard.setState({ settings })
    setInterfaceLanguage(settings.LANG)
  })
  send(channels.SET_INSTANCE_ID, useDashboard.getState().selectedInstance)
}

/** Asks for a connection and shows the code that pairs the phone as soon as there is one. */
export function connectWhatsApp(): void {
  const { selectedInstance } = useDashboard.getState()
  send(channels.START_WHATS, selectedInstance)
  changeConnection(selectedInstance, connection => afterStatus(connection, 'connecting'))
  useDashboard.setState({ qrDialogOpen: true })
}

export function disconnectWhatsApp(): void {
  send(channels.DISCONNECT_WHATSAPP, useDashboard.getState().selectedInstance)
}

export function closeQrDialog(): void {
  useDashboard.setState({ qrDialogOpen: false })
}
