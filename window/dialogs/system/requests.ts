import { create } from 'zustand'
import type { DialogAnswer, DialogRequest } from '../../../shared/dialogs.ts'
import { translate } from '../../i18n/index.ts'
import { isConnectionLost, on, onConnectionChange, send } from '../../shell.ts'

/** A question of the main process, or one of the page's own, which knows whom to tell the answer. */
type Request = DialogRequest & { tell?: (answer: DialogAnswer) => void }

/** The dialogs that wait for an answer, oldest first. */
export const useRequests = create<Request[]>(() => [])

/** The main process numbers its questions upwards from 1, the page its own downwards. */
let lastOwnId = 0

on('show-dialog', request => useRequests.setState(waiting => [...waiting, request], true))
on('close-dialog', remove)
// A new connection brings what still waits once more.
onConnectionChange(() => isConnectionLost() && useRequests.setState([], true))

/** Asks the owner before something is done that cannot be undone; true when he wants it. */
export const confirm = (message: string, action: string, refusal = translate('dialogs.cancel')): Promise<boolean> =>
  choose(message, [refusal, action], refusal)

/** Suggests what the owner most likely wants; true when he does. */
export const suggest = (message: string, action: string, refusal = translate('dialogs.cancel')): Promise<boolean> =>
  choose(message, [refusal, action], action)

function choose(message: string, buttons: [refusal: string, action: string], usual: string): Promise<boolean> {
  return new Promise(resolve => {
    const question: Request = {
      id: --lastOwnId,
      kind: 'message',
      type: 'warning',
      title: buttons[1],
      message,
      buttons,
      defaultId: buttons.indexOf(usual),
      cancelId: 0,
      tell: answer => resolve(answer === 1),
    }
    useRequests.setState(waiting => [...waiting, question], true)
  })
}

export function answer(request: Request, value: DialogAnswer): void {
  if (request.tell) request.tell(value)
  else send('dialog-answer', request.id, value)
  remove(request.id)
}

function remove(id: number): void {
  useRequests.setState(waiting => waiting.filter(request => request.id !== id), true)
}
