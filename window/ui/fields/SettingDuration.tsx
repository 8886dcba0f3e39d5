import { Input } from '@mantine/core'
import { type ReactNode, useId } from 'react'
import type { DurationKey } from '../../../shared/settings.ts'
import {
  type DurationUnit,
  durationParts,
  durationUnits,
  secondsOf,
  updateDraftField,
  useSettings,
} from '../../dashboard/index.ts'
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

const SHORT_SECONDS = 10

interface Props {
  setting: DurationKey
  label: ReactNode
  description?: ReactNode
  /** Said below the fields while the time is shorter than the assistant needs. */
  advice?: ReactNode
}

/** A waiting time in days, hours, minutes and seconds. */
export function SettingDuration({ setting, label, description, advice }: Props) {
  const id = useId()
  const isShort = useSettings(settings => secondsOf(settings, setting) < SHORT_SECONDS)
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
        {durationUnits.map(unit => (
          <DurationPart key={unit} setting={setting} unit={unit} />
        ))}
      </div>
      {isShort && advice && (
        <Input.Description id={`${id}-advice`} mt="xs">
          {advice}
        </Input.Description>
      )}
    </Input.Wrapper>
  )
}

function DurationPart({ setting, unit }: { setting: DurationKey; unit: DurationUnit }) {
  const translate = useTranslate()
  const value = useSettings(settings => durationParts(settings, setting)[unit])
  return (
    <NumberField
      classNames={{ label: classes.part }}
      label={translate(names[unit])}
      min={0}
      max={highest[unit]}
      value={value}
      data-zero={Number(value) === 0 || undefined}
      onChange={typed => updateDraftField(`${setting}_${unit}`, typed)}
    />
  )
}
