import { translate } from '../i18n/index.ts'
import { isWaiting, on, send } from '../shell.ts'
import { toast } from '../ui/toast.ts'
import { hasUnsavedEdits } from './drafts.ts'
import { useDashboard } from './store.ts'

/** The fields for texts that no setting keeps. */
const unkept = 'form textarea, #treinamento-ia textarea'

/** Lets a new version restart the application as soon as nothing gets lost here. */
export function followUpdates(): void {
  let isTold = false
  on('update-installed', () => {
    // A file that is being read for minutes, or a backup.
    if (isWaiting()) return
    if (!hasUnsavedWork()) return send('restart-now')
    if (!isTold) toast.info(translate('updates.waiting'), { stays: true })
    isTold = true
  })
}

const hasUnsavedWork = (): boolean =>
  [...useDashboard.getState().drafts.values()].some(hasUnsavedEdits) ||
  document.querySelector('[role=dialog]') !== null ||
  [...document.querySelectorAll<HTMLTextAreaElement>(unkept)].some(({ value }) => value)
