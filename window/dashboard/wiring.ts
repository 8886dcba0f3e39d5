import { type ConnectionNews, channels } from '../../shared/channels.ts'
import { FIRST_INSTANCE } from '../../shared/instances.ts'
import { confirm } from '../dialogs/system/index.ts'
import { showLanguage, translate } from '../i18n/index.ts'
import { isConnectionLost, on, onConnectionChange, pageRecord, send } from '../shell.ts'
import { toast } from '../ui/toast.ts'
import { selectInstance } from './accounts.ts'
import { hasUnsavedWork, isUnsaved, receiveSettings } from './drafts.ts'
import { followFeeds } from './feeds.ts'
import { changeConnection, closeDialog, type DashboardState, openDialog, useDashboard } from './store.ts'
import { followUpdates } from './updates.ts'

/**
 * Listens to the main process for as long as the page lives, and asks for the selected account. The page can be drawn
 * afterwards: what came with it is there, in its language.
 */
export async function startDashboard(): Promise<void> {
  on(channels.START_WHATS, ({ instanceId, qrCodeBase64 }) => {
    changeConnection(instanceId, connection => ({ ...connection, qrCode: qrCodeBase64 }))
  })
  on(channels.STATUS_UPDATE, news => {
    const { connections, dialog } = useDashboard.getState()
    const isNew = connections.get(news.instanceId)?.status !== news.status
    receiveNews(news)
    if (news.status === 'open' && isNew && dialog === 'qr-code') closeDialog()
  })
  on('disconnect-whats-reply', ({ success }) => {
    if (!success) toast.error(translate('connection.notDisconnected'))
  })
  on('ADD_CAMPANHA_reply', ({ campanha }) => {
    if (campanha) toast.success(translate('campaigns.registered', { message: campanha.mensagem }))
  })
  on(channels.GET_INSTANCE_LIST_REPLY, instances => useDashboard.setState({ instances }))
  on(channels.LOAD_SETTINGS_REPLY, (settings, instanceId) => {
    const { selectedInstance, drafts } = useDashboard.getState()
    const isSelected = instanceId === selectedInstance
    // The main process also tells of its own changes, to accounts that are not on display as well.
    if (settings && (isSelected || drafts.has(instanceId))) receiveSettings(settings, instanceId)
    if (isSelected && !settings) useDashboard.setState({ settingsMissing: true })
  })
  onConnectionChange(() => {
    if (isConnectionLost()) return
    // Others may have changed them meanwhile.
    for (const instanceId of useDashboard.getState().drafts.keys()) send(channels.LOAD_SETTINGS, instanceId)
  })
  const record = pageRecord()
  if (record) {
    const { settings, connections, ...others } = record
    receiveSettings(settings, FIRST_INSTANCE)
    connections.forEach(receiveNews)
    useDashboard.setState(others)
  }
  useDashboard.subscribe(followDraft)
  followFeeds()
  followUpdates()
  window.addEventListener('beforeunload', keepUnsavedWork)
  selectInstance(useDashboard.getState().selectedInstance)
  if (record) await showLanguage(record.settings.LANG)
}

/** A code holds until its line closes. */
function receiveNews({ instanceId, ...news }: ConnectionNews): void {
  changeConnection(instanceId, ({ qrCode }) => ({ ...news, qrCode: news.status === 'connecting' ? qrCode : null }))
}

/** Asks for a connection and shows the code that pairs the phone as soon as there is one. */
export function connectWhatsApp(): void {
  const { selectedInstance } = useDashboard.getState()
  send(channels.START_WHATS, selectedInstance)
  changeConnection(selectedInstance, connection => ({ ...connection, status: 'connecting' }))
  openDialog('qr-code')
}

/** Unpairs the phone, which its owner may not expect. */
export async function disconnectWhatsApp(): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const question = translate('connection.disconnectQuestion')
  if (await confirm(question, translate('inicioT.desconectarWhatsApp')))
    send(channels.DISCONNECT_WHATSAPP, selectedInstance)
}

/** The window speaks the selected account's language and reminds the owner of what is not saved. */
function followDraft(state: DashboardState, before: DashboardState): void {
  const draft = state.drafts.get(state.selectedInstance)
  if (!draft || draft === before.drafts.get(before.selectedInstance)) return
  void showLanguage(draft.settings.LANG).then(isNew => {
    if (!isNew) return
    toast.close(UNSAVED)
    remindOfSaving()
  })
  remindOfSaving()
}

const UNSAVED = 'unsaved-changes'

/** In the language of this moment: what is on display doesn't change with it. */
function remindOfSaving(): void {
  if (isUnsaved(useDashboard.getState())) toast.warning(translate('settings.unsaved'), { id: UNSAVED, stays: true })
  else toast.close(UNSAVED)
}

/** Has the browser ask before the window closes, whichever account the work belongs to. */
function keepUnsavedWork(event: BeforeUnloadEvent): void {
  if (hasUnsavedWork(useDashboard.getState())) event.preventDefault()
}
