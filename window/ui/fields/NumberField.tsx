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
        onChange(target.value)
      }}
      onBlur={() => setTyped(undefined)}
      // Otherwise scrolling the page would change the number.
      onWheel={({ currentTarget }) => currentTarget.blur()}
    />
  )
}
