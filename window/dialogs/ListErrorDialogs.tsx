import { Text } from '@mantine/core'
import { IconAlertCircle } from '@tabler/icons-react'
import type { DialogName } from '../dashboard/index.ts'
import { Dialog } from './Dialog.tsx'
import classes from './dialogs.module.css'

/** Why the list screens refused a new list or number. */
const errors: [DialogName, string][] = [
  ['list-without-name', 'O nome da lista não pode ser vazio!'],
  ['number-missing', 'O número não pode ser vazio!'],
  ['list-name-taken', 'O nome da lista já existe!'],
]

export const ListErrorDialogs = () =>
  errors.map(([name, message]) => (
    <Dialog key={name} name={name} title="Erro ao criar nova lista" size="sm">
      <Text className={classes.problem}>
        <IconAlertCircle aria-hidden />
        {message}
      </Text>
    </Dialog>
  ))
