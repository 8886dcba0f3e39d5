import { TextInput, type TextInputProps } from '@mantine/core'
import { useState } from 'react'
import type { NumericValue } from '../../../shared/settings.ts'

interface Props extends Omit<TextInputProps, 'value' | 'onChange'> {
  value: NumericValue
  onChange: (typed: string) => void
}

/** Shows what is typed for as long as somebody types, whatever becomes of it: an emptied field stays empty. */
export function NumberField({ value, onChange, ...input }: Props) {
  const [typed, setTyped] = useState<string>()
  return (
    <TextInput
      {...input}
      type="number"
      value={typed ?? value}
      onChange={({ target }) => {
        setTyped(target.value)
        // The point in "1.440" parts thousands.
        onChange(target.value.replace(/\.(?=\d{3}$)/, ''))
      }}
      onBlur={({ target }) => {
        setTyped(undefined)
        // The browser leaves on display what it takes for no number, and gives it as an empty text.
        if (target.validity.badInput) target.value = ''
      }}
      // Otherwise scrolling the page would change the number.
      onWheel={({ currentTarget }) => currentTarget.blur()}
    />
  )
}
