/*
 * Draws the button that opens a small form for a new customer, and hands the finished person to
 * onAdd. The fields hold the text as typed; the digits drawn from it decide whether the form can
 * be sent and what is stored.
 */
import { Button, Popover, Stack, TextInput, UnstyledButton } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { type FormEvent, useState } from 'react'
import type { Person } from './people.ts'
import styles from './phones.module.css'

/** The place of the next phone on the table. */
export function NewCustomer({ onAdd }: { onAdd: (person: Person) => void }) {
  const [open, setOpen] = useState(false)
  const [name, setName] = useState('')
  const [number, setNumber] = useState('')
  // Derived on each render, so "+55 11 95555-4444" becomes "5511955554444". The submit button
  // stays disabled below eight digits.
  const digits = number.replace(/\D/g, '')

  function add(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault()
    // A name of blanks falls back to the digits, so the person has something to be shown by.
    onAdd({ name: name.trim() || digits, number: digits })
    setOpen(false)
    setName('')
    setNumber('')
  }

  return (
    <Popover opened={open} onChange={setOpen} position="left" withArrow trapFocus>
      <Popover.Target>
        <UnstyledButton className={styles.newPhone} onClick={() => setOpen(!open)} aria-label="Mais um cliente">
          <IconPlus />
        </UnstyledButton>
      </Popover.Target>
      <Popover.Dropdown>
        <form onSubmit={add}>
          <Stack gap="sm">
            <TextInput
              label="Nome"
              placeholder="Daniel"
              value={name}
              onChange={event => setName(event.currentTarget.value)}
            />
            <TextInput
              label="Número com código do país"
              placeholder="+55 11 95555-4444"
              inputMode="tel"
              value={number}
              onChange={event => setNumber(event.currentTarget.value)}
            />
            <Button type="submit" leftSection={<IconPlus size={16} />} disabled={digits.length < 8}>
              Mais um cliente
            </Button>
          </Stack>
        </form>
      </Popover.Dropdown>
    </Popover>
  )
}
