import { TextInput, type TextInputProps } from '@mantine/core'
import { useState } from 'react'

interface Props extends Omit<TextInputProps, 'onChange'> {
  value: string
  /** Makes a value of what is typed, where it is one. */
  read: (typed: string) => string | undefined
  onChange: (value: string) => void
}

/** Takes what people write in several ways, and shows it as it was typed for as long as somebody types. */
export function WrittenField({ value, read, onChange, ...input }: Props) {
  const [typed, setTyped] = useState<string>()
  return (
    <TextInput
      {...input}
      inputMode="numeric"
      value={typed ?? value}
      onChange={({ target }) => {
        setTyped(target.value)
        // What was understood half-way is not what is meant.
        onChange(read(target.value) ?? '')
      }}
      onFocus={({ target }) => target.select()}
      onBlur={event => {
        setTyped(undefined)
        input.onBlur?.(event)
      }}
    />
  )
}
