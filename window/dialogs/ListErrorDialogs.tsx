import { Text } from '@mantine/core'
import { IconAlertCircle } from '@tabler/icons-react'
import type { DialogName } from '../dashboard/index.ts'
import { type TextKey, useTranslate } from '../i18n/index.ts'
import { Dialog } from './Dialog.tsx'
import classes from './dialogs.module.css'

/** Why the list screens refused a new list or number. */
const errors: [DialogName, TextKey][] = [
  ['list-without-name', 'lists.emptyName'],
  ['number-missing', 'lists.emptyNumber'],
  ['list-name-taken', 'lists.nameTaken'],
]

export function ListErrorDialogs() {
  const translate = useTranslate()
  return errors.map(([name, message]) => (
    <Dialog key={name} name={name} title={translate('lists.refused')} size="sm">
      <Text className={classes.problem}>
        <IconAlertCircle aria-hidden />
        {translate(message)}
      </Text>
    </Dialog>
  ))
}
