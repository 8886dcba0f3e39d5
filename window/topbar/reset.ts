import { channels } from '../../shared/channels.ts'
import { useDashboard } from '../dashboard/index.ts'
import { translate } from '../i18n/index.ts'
import { call } from '../shell.ts'
import { toast } from '../ui/toast.ts'

/** The assistant forgets the conversations of the selected account. */
export async function resetChats(): Promise<void> {
  await call(channels.RESET_CHATS, useDashboard.getState().selectedInstance)
  toast.success(translate('footer.modeloAtualizado'))
  toast.info(translate('footer.conversasReiniciadas'))
}
