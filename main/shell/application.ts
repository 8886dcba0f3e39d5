import { channels } from '../../shared/channels.ts'
import { logsArray } from '../state.ts'
import { onCall, onMessage } from './channels.ts'
import { dialogChannels } from './dialogs.ts'
import { quit } from './quit.ts'

/** What the page asks of the application as a whole. */
export function applicationChannels(): void {
  onMessage(channels.LOGOUT, quit)
  onCall('get-logs', () => logsArray)
  dialogChannels()
}
