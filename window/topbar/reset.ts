import { channels } from '../../shared/channels.ts'
import { isUnsaved, saveSettingsDraft, useDashboard } from '../dashboard/index.ts'
import { suggest } from '../dialogs/system/index.ts'
import { translate } from '../i18n/index.ts'
import { call } from '../shell.ts'
import { toast } from '../ui/toast.ts'

/** The assistant forgets the conversations of the selected account, and begins anew with what is saved. */
export async function resetChats(): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  if (isUnsaved(useDashboard.getState()) && !(await saveFirst())) return
  await call(channels.RESET_CHATS, selectedInstance)
  toast.success([translate('footer.modeloAtualizado'), translate('footer.conversasReiniciadas')])
}

const saveFirst = async (): Promise<boolean> =>
  (await suggest(translate('reset.unsaved'), translate('reset.save'))) && saveSettingsDraft()
