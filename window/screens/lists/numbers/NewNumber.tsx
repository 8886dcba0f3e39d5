import { Button, Text, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { currentSettings, openDialog, useSettings } from '../../../dashboard/index.ts'
import { translate, useTranslate } from '../../../i18n/index.ts'
import { toast } from '../../../ui/toast.ts'
import type { NumberFamily } from '../families.ts'
import lists from '../lists.module.css'
import { bareNumber, changeNumbers, faultOf, selectedList } from './editing.ts'
import classes from './numbers.module.css'

/** Takes a number as it is typed. */
export function NewNumber({ family }: { family: NumberFamily }) {
  const translate = useTranslate()
  const [number, setNumber] = useState('')
  const [added, setAdded] = useState('')
  const isListed = useSettings(settings => selectedList(settings, family)?.numeros.includes(added))
  const fault = number ? faultWhileTyping(number) : isListed && faultOf(added)
  function add(event: FormEvent) {
    event.preventDefault()
    if (!addNumber(family, number)) return
    setNumber('')
    setAdded(number)
  }
  function advice(): string {
    if (fault) return translate(fault)
    // Nobody would see it at the end of a long list.
    if (added && isListed && !number) return translate('lists.numberAdded', { number: added })
    return translate(`${family.texts}.exemplo`)
  }
  return (
    <form className={lists.panel} onSubmit={add}>
      <div className={classes.entry}>
        <TextInput
          type="tel"
          label={translate(family.enterNumber)}
          placeholder={translate(family.number)}
          value={number}
          onChange={event => setNumber(event.target.value)}
        />
        <Button type="submit">{translate(`${family.texts}.adicionarNumero`)}</Button>
      </div>
      <Text size="sm" c={fault ? 'orange.4' : 'dimmed'} role="status">
        {advice()}
      </Text>
    </form>
  )
}

/** What begins with 55 may still grow to a whole number. */
const faultWhileTyping = (number: string) =>
  /^(?!55)\d{10,11}$/.test(bareNumber(number)) ? 'lists.countryCode' : undefined

function addNumber(family: NumberFamily, number: string): boolean {
  if (!number) {
    openDialog('number-missing')
    return false
  }
  if (selectedList(currentSettings(), family)?.numeros.includes(number)) {
    toast.error(translate('lists.listed'))
    return false
  }
  return changeNumbers(family, numbers => [...numbers, number])
}
