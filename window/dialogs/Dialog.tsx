import { Modal, type ModalProps } from '@mantine/core'
import { Fragment } from 'react'
import { closeDialog, type DialogName, useDashboard } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'
import { useRequests } from './system/index.ts'

interface Props extends Omit<ModalProps, 'opened' | 'onClose'> {
  name: DialogName
  /** Asked before the owner closes the dialog by its cross, the Escape key or a click beside it. */
  mayClose?: () => Promise<boolean>
}

/** A dialog that `openDialog` opens by its name. What it shows is made anew at each opening. */
export function Dialog({ name, mayClose = async () => true, children, ...modal }: Props) {
  const translate = useTranslate()
  const opened = useDashboard(state => state.dialog === name)
  const openings = useDashboard(state => state.openings)
  // A question that lies upon it gets the key.
  const covered = useRequests(waiting => waiting.length > 0)
  const close = async () => (await mayClose()) && closeDialog()
  return (
    <Modal
      {...modal}
      opened={opened}
      onClose={close}
      closeOnEscape={!covered}
      closeButtonProps={{ 'aria-label': translate('dialogs.close') }}
    >
      {/* One that is opened again before it has faded out is still there. */}
      <Fragment key={openings}>{children}</Fragment>
    </Modal>
  )
}
