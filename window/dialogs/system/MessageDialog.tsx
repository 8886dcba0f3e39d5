import { Button, Modal, Text } from '@mantine/core'
import type { DialogRequest } from '../../../shared/dialogs.ts'
import { translateTold } from '../../i18n/index.ts'
import { answer } from './requests.ts'
import classes from './system.module.css'

export function MessageDialog({ request }: { request: Extract<DialogRequest, { kind: 'message' }> }) {
  const { title, message, detail, buttons, defaultId, cancelId } = request
  return (
    <Modal
      opened
      zIndex="calc(var(--mantine-z-index-modal) + 1)"
      onClose={() => answer(request, cancelId)}
      title={translateTold(title)}
      withCloseButton={false}
      closeOnClickOutside={false}
    >
      <Text className={classes.message}>{translateTold(message)}</Text>
      <Text className={classes.message} size="sm" c="dimmed" mt="xs">
        {detail && translateTold(detail)}
      </Text>
      <div className={classes.buttons}>
        {buttons.map((label, id) => (
          <Button
            key={label}
            variant={id === defaultId ? 'filled' : 'default'}
            data-autofocus={id === defaultId || undefined}
            onClick={() => answer(request, id)}
          >
            {translateTold(label)}
          </Button>
        ))}
      </div>
    </Modal>
  )
}
