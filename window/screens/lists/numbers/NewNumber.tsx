import { Button, Text, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import {
  changeForm,
  currentSettings,
  endForm,
  type FormKind,
  openDialog,
  useForm,
  useSettings,
} from '../../../dashboard/index.ts'
import { translate, useTranslate } from '../../../i18n/index.ts'
import { toast } from '../../../ui/toast.ts'
import type { NumberFamily } from '../families.ts'
import lists from '../lists.module.css'
import { changeNumbers, selectedList } from './editing.ts'
import { numbersForList } from './import.ts'
import classes from './numbers.module.css'

const empty = { typed: '' }

/** Takes a number as it is typed, or several. */
export function NewNumber({ family }: { family: NumberFamily }) {
  const translate = useTranslate()
  const kind: FormKind<typeof empty> = { label: family.title, empty }
  const { typed } = useForm(kind)
  const [added, setAdded] = useState<string[]>([])
  const isListed = useSettings(settings => {
    const listed = selectedList(settings, family)?.numeros ?? []
    return added.length > 0 && added.every(number => listed.includes(number))
  })
  function add(event: FormEvent) {
    event.preventDefault()
    const numbers = addNumbers(family, typed)
    if (!numbers) return
    endForm(kind)
    setAdded(numbers)
  }
  return (
    <form className={lists.panel} onSubmit={add}>
      <div className={classes.entry}>
        <TextInput
          type="tel"
          label={translate(family.enterNumber)}
          placeholder={translate(family.number)}
          value={typed}
          onChange={event => changeForm(kind, { typed: event.target.value })}
        />
        <Button type="submit">{translate(`${family.texts}.adicionarNumero`)}</Button>
      </div>
      <Text size="sm" c="dimmed" role="status">
        {/* Nobody would see it at the end of a long list. */}
        {isListed && !typed
          ? translate('lists.numberAdded', { number: added.join(', ') })
          : translate(`${family.texts}.exemplo`)}
      </Text>
    </form>
  )
}

/** What is new in the selected list now; nothing where something typed was refused. */
function addNumbers(family: NumberFamily, typed: string): string[] | undefined {
  const { numbers, others } = numbersForList(typed)
  const listed = selectedList(currentSettings(), family)?.numeros ?? []
  const added = [...new Set(numbers)].filter(number => !listed.includes(number))
  if (!typed.trim()) openDialog('number-missing')
  else if (others.length > 0) toast.error(translate('lists.refusedNumbers', { entries: others.join(', ') }))
  else if (added.length === 0) toast.error(translate('lists.listed'))
  else if (changeNumbers(family, numeros => [...numeros, ...added])) return added
  return undefined
}
