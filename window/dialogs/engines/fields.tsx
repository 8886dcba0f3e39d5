import { PasswordInput, type PasswordInputProps, Textarea, type TextareaProps } from '@mantine/core'

interface Field {
  value: string
  onChange: (typed: string) => void
}

export const KeyField = ({ onChange, ...field }: Field & Omit<PasswordInputProps, keyof Field>) => (
  <PasswordInput
    {...field}
    autoComplete="off"
    data-autofocus
    // The help below it may hold a link, which belongs behind the field.
    inputWrapperOrder={['label', 'input', 'description']}
    onChange={({ target }) => onChange(target.value)}
  />
)

/** What the assistant is told to be and to know; grows with its text, and as the owner pulls it. */
export const InstructionsField = ({ onChange, ...field }: Field & Omit<TextareaProps, keyof Field>) => (
  <Textarea
    {...field}
    autosize
    minRows={4}
    maxRows={14}
    resize="vertical"
    onChange={({ target }) => onChange(target.value)}
  />
)
