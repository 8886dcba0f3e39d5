import type { PasswordInputProps } from '@mantine/core'
import type { ComponentProps } from 'react'
import { keyOf } from '../../../shared/engines.ts'
import { useConnection, useSavedSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { LongText, SecretInput } from '../../ui/fields/index.ts'

interface Field {
  value: string
  onChange: (typed: string) => void
}

export function KeyField({ onChange, ...field }: Field & Omit<PasswordInputProps, keyof Field>) {
  const translate = useTranslate()
  const { trouble } = useConnection()
  const isRefused = useSavedSettings(keyOf) === field.value && trouble === 'refusedKey'
  return (
    <SecretInput
      {...field}
      autoComplete="off"
      error={isRefused && field.value && translate('engines.keyRefused')}
      data-autofocus={isRefused || !field.value || undefined}
      // The help below it may hold a link, which belongs behind the field.
      inputWrapperOrder={['label', 'input', 'error', 'description']}
      onChange={({ target }) => onChange(target.value)}
    />
  )
}

/** What the assistant is told to be and to know; grows with its text, and as the owner pulls it. */
export function InstructionsField({
  onChange,
  ...field
}: Field & Omit<ComponentProps<typeof LongText>, keyof Field | 'lines'>) {
  const translate = useTranslate()
  return (
    <LongText
      {...field}
      description={!field.value && translate('engines.instructionsHelp')}
      inputWrapperOrder={['label', 'input', 'description']}
      // Of the fields that ask for the focus, the first one gets it.
      data-autofocus
      lines={4}
      mostLines={14}
      resize="vertical"
      onChange={({ target }) => onChange(target.value)}
    />
  )
}
