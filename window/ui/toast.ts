import { notifications } from '@mantine/notifications'
import { translate } from '../i18n/index.ts'

interface ToastOptions {
  /** At most one toast of an id shows at a time. */
  id?: string
  /** Stays until somebody closes it. */
  stays?: boolean
}

const show =
  (color: string, role: 'status' | 'alert') =>
  (message: string, { id = crypto.randomUUID(), stays }: ToastOptions = {}): void => {
    notifications.show({
      id,
      message,
      color,
      role,
      autoClose: stays ? false : undefined,
      'data-stays': stays,
      closeButtonProps: { 'aria-label': translate('dialogs.close') },
      onClick: () => notifications.hide(id),
    })
  }

/** Short notices in the corner of the window. */
export const toast = {
  success: show('lime', 'status'),
  info: show('gray', 'status'),
  warning: show('orange.4', 'status'),
  error: show('red.5', 'alert'),
  close: (id: string): void => void notifications.hide(id),
}
