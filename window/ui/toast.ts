import { notifications } from '@mantine/notifications'
import { createElement } from 'react'
import { translate } from '../i18n/index.ts'

interface ToastOptions {
  /** At most one toast of an id shows at a time. */
  id?: string
  /** Stays until somebody closes it, and makes room for the others meanwhile. */
  stays?: boolean
}

/** Above every notice that stays. */
const FIRST = 1e9

let count = 0
/** The newest toast that goes by itself. */
let latest = ''

const show =
  (color: string, role: 'status' | 'alert') =>
  (lines: string | string[], { id = crypto.randomUUID(), stays = false }: ToastOptions = {}): void => {
    if (!stays) {
      notifications.hide(latest)
      latest = id
    }
    notifications.show({
      id,
      message: [lines].flat().map(line => createElement('div', { key: line }, line)),
      color,
      role,
      autoClose: stays ? false : timeToRead([lines].flat().join()),
      priority: ++count + (stays ? 0 : FIRST),
      'data-stays': stays || undefined,
      closeButtonProps: { 'aria-label': translate('dialogs.close') },
      onClick: () => notifications.hide(id),
    })
  }

/** A fault often comes with its reason and with what to do. */
const timeToRead = (text: string): number => Math.max(4000, 80 * text.length)

/** Short notices in the corner of the window, one at a time: what stays comes back when the newer ones are gone. */
export const toast = {
  success: show('lime', 'status'),
  info: show('gray', 'status'),
  warning: show('orange.4', 'status'),
  error: show('red.5', 'alert'),
  close: (id: string): void => void notifications.hide(id),
}

/** Tells why something cannot be done; an action that answers whether it was done ends with it. */
export function refuse(reason: string | string[]): false {
  toast.error(reason)
  return false
}
