import { Input } from '@mantine/core'
import { type ReactNode, useId } from 'react'
import type { Option } from './Choice.tsx'
import classes from './Segments.module.css'

interface Props {
  label: ReactNode
  value: string
  options: Option[]
  onChoose: (value: string) => void
}

/** A choice between few things, all in sight. A value that is none of them shows as the first one, as in a list. */
export function Segments({ label, value, options, onChoose }: Props) {
  const id = useId()
  const shown = options.find(option => option.value === value) ?? options[0]
  return (
    <Input.Wrapper label={label} labelElement="div" labelProps={{ id }}>
      <div className={classes.segments} role="radiogroup" aria-labelledby={id}>
        {options.map(option => (
          <label key={option.value}>
            <input
              type="radio"
              name={id}
              checked={option === shown}
              readOnly
              // Also tells of the one that is shown already, which may not be the stored one.
              onClick={() => onChoose(option.value)}
            />
            {option.label}
          </label>
        ))}
      </div>
    </Input.Wrapper>
  )
}
