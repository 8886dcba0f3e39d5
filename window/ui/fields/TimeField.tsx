import { TextInput, type TextInputProps } from '@mantine/core'
import { useState } from 'react'

interface Props extends Omit<TextInputProps, 'onChange'> {
  value: string
  /** Makes "HH:MM" of what is typed, where it is a time. */
  read: (typed: string) => string | undefined
  onChange: (time: string) => void
}

/** A time "HH:MM" that can be typed as people write it. The browser's own field would show some of them a 12-hour clock. */
export function TimeField({ value, read, onChange, ...input }: Props) {
  const [typed, setTyped] = useState<string>()
  return (
    <TextInput
      {...input}
      inputMode="numeric"
      placeholder="--:--"
      value={typed ?? value}
      onChange={({ target }) => {
        setTyped(target.value)
        const time = target.value ? read(target.value) : ''
        if (time !== undefined) onChange(time)
      }}
      onFocus={({ target }) => target.select()}
      onBlur={() => setTyped(undefined)}
    />
  )
}
