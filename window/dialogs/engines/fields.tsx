import { PasswordInput, type PasswordInputProps, Textarea, type TextareaProps } from '@mantine/core'
import { keyOf, useDashboard } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'

interface Field {
  value: string
  onChange: (typed: string) => void
}

export function KeyField({ onChange, ...field }: Field & Omit<PasswordInputProps, keyof Field>) {
  const translate = useTranslate()
  const isRefused = useDashboard(({ drafts, selectedInstance, troubles }) => {
    const saved = drafts.get(selectedInstance)?.saved
    return troubles.get(selectedInstance) === 'key' && saved !== undefined && keyOf(saved) === field.value
  })
  return (
    <PasswordInput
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
export function InstructionsField({ onChange, ...field }: Field & Omit<TextareaProps, keyof Field>) {
  const translate = useTranslate()
  return (
    <Textarea
      {...field}
      description={!field.value && translate('hurdles.noInstructions')}
      inputWrapperOrder={['label', 'input', 'description']}
      // Of the fields that ask for the focus, the first one gets it.
      data-autofocus
      autosize
      minRows={4}
      maxRows={14}
      resize="vertical"
      onChange={({ target }) => onChange(target.value)}
    />
  )
}
