import { Input } from '@mantine/core'
import { type ReactNode, useId } from 'react'
import type { NumericValue } from '../../../shared/settings.ts'
import type { DurationUnit } from '../../dashboard/index.ts'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import classes from './fields.module.css'
import { NumberField } from './NumberField.tsx'

const names: Record<DurationUnit, TextKey> = {
  days: 'followUpTimeDialog.dias',
  hours: 'followUpTimeDialog.horas',
  minutes: 'followUpTimeDialog.minutos',
  seconds: 'followUpTimeDialog.segundos',
}
const highest: Record<DurationUnit, number> = { days: 365, hours: 23, minutes: 59, seconds: 59 }

interface GroupProps {
  label: ReactNode
  description?: ReactNode
  /** Said below the fields. */
  advice?: ReactNode
  children: ReactNode
}

/** The fields of one waiting time, side by side. */
export function DurationGroup({ label, description, advice, children }: GroupProps) {
  const id = useId()
  return (
    <Input.Wrapper
      label={label}
      labelElement="div"
      labelProps={{ id }}
      description={description}
      descriptionProps={{ id: `${id}-description` }}
    >
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset's legend cannot stand above a description */}
      <div
        className={classes.duration}
        role="group"
        aria-labelledby={id}
        aria-describedby={`${id}-description ${id}-advice`}
      >
        {children}
      </div>
      {advice && (
        <Input.Description id={`${id}-advice`} mt="xs">
          {advice}
        </Input.Description>
      )}
    </Input.Wrapper>
  )
}

interface PartProps {
  unit: DurationUnit
  value: NumericValue
  max?: number
  onChange: (typed: string) => void
}

export function DurationPart({ unit, value, max = highest[unit], onChange }: PartProps) {
  const translate = useTranslate()
  return (
    <NumberField
      classNames={{ label: classes.part }}
      label={translate(names[unit])}
      min={0}
      max={max}
      value={value}
      data-zero={Number(value) === 0 || undefined}
      onChange={onChange}
    />
  )
}
