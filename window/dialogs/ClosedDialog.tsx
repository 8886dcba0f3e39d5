import { Modal, Text } from '@mantine/core'
import { useSyncExternalStore } from 'react'
import { useTranslate } from '../i18n/index.ts'
import { isConnectionLost, onConnectionChange } from '../shell.ts'

/** Covers a page whose application has ended: what it shows no longer holds. */
export function ClosedDialog() {
  const translate = useTranslate()
  const lost = useSyncExternalStore(onConnectionChange, isConnectionLost)
  return (
    <Modal
      opened={lost}
      zIndex="calc(var(--mantine-z-index-modal) + 2)"
      onClose={() => {}}
      title={translate('closed.title')}
      size="sm"
      withCloseButton={false}
      overlayProps={{ backgroundOpacity: 0.9 }}
    >
      <Text>{translate('closed.message')}</Text>
    </Modal>
  )
}
