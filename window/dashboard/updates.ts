import { translate } from '../i18n/index.ts'
import { isWaiting, on, send } from '../shell.ts'
import { toast } from '../ui/toast.ts'
import { hasUnsavedWork } from './drafts.ts'
import { useDashboard } from './store.ts'

/** Lets a new version restart the application as soon as nothing gets lost here. */
export function followUpdates(): void {
  let isTold = false
  on('update-installed', () => {
    // A file that is being read for minutes, or a backup.
    if (isWaiting()) return
    if (!hasUnsavedWork(useDashboard.getState()) && !document.querySelector('[role=dialog]')) return send('restart-now')
    if (!isTold) toast.info(translate('updates.waiting'), { stays: true })
    isTold = true
  })
}
