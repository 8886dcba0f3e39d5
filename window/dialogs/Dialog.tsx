import { Modal, type ModalProps } from '@mantine/core'
import { closeDialog, type DialogName, useDashboard } from '../dashboard/index.ts'
import { useRequests } from './system/index.ts'

interface Props extends Omit<ModalProps, 'opened' | 'onClose'> {
  name: DialogName
}

/** A dialog that `openDialog` opens by its name. What it shows is made anew at each opening. */
export function Dialog({ name, ...modal }: Props) {
  const opened = useDashboard(state => state.dialog === name)
  // A question that lies upon it gets the key.
  const covered = useRequests(waiting => waiting.length > 0)
  return <Modal {...modal} opened={opened} onClose={closeDialog} closeOnEscape={!covered} />
}
