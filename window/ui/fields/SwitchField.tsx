import { Switch } from '@mantine/core'
import { type ReactNode, useId } from 'react'
import classes from './fields.module.css'

interface Props {
  label: ReactNode
  description?: ReactNode
  value: boolean
  disabled?: boolean
  onChange: (on: boolean) => void
}

export function SwitchField({ label, description, value, disabled, onChange }: Props) {
  const id = useId()
  return (
    <Switch
      classNames={{
        body: classes.switch,
        labelWrapper: classes.switchLabel,
        label: classes.name,
        track: classes.track,
      }}
      // The row that switches holds the description too, which is no part of the name.
      aria-labelledby={id}
      label={<span id={id}>{label}</span>}
      description={description}
      labelPosition="left"
      checked={value}
      disabled={disabled}
      onChange={event => onChange(event.target.checked)}
    />
  )
}
