import { channels } from '../../shared/channels.ts'
import { config } from '../config.ts'
import { logsArray } from '../state.ts'
import { onCall, onMessage } from './channels.ts'
import { openExternal, writeClipboard } from './desktop.ts'
import { dialogChannels } from './dialogs.ts'
import { quit } from './quit.ts'

/** What the page asks of the application as a whole. */
export function applicationChannels(): void {
  onMessage(channels.LOGOUT, quit)
  onMessage('close-app', quit)
  onMessage(channels.OPEN_SUPORTE, () => openExternal(`${config.PEXARO_SITE_URL}/ajuda`))
  onMessage('open-link', (_page, address) => openExternal(address))
  onMessage('get-token', page => page.send('send-token', config.PEXARO_SERVICE_TOKEN))
  onCall('get-logs', () => logsArray)
  onMessage('copy-logs', (_page, lines) => writeClipboard(lines))
  dialogChannels()
}
