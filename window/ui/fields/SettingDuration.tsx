import type { ComponentProps } from 'react'
import type { DurationKey } from '../../../shared/settings.ts'
import {
  changeSettings,
  type DurationUnit,
  durationParts,
  durationUnits,
  secondsOf,
  useSettings,
  withDurationPart,
} from '../../dashboard/index.ts'
import { DurationGroup, DurationPart } from './DurationFields.tsx'

const SHORT_SECONDS = 10

interface Props extends Omit<ComponentProps<typeof DurationGroup>, 'children'> {
  setting: DurationKey
}

/** A waiting time in days, hours, minutes and seconds; the advice is for one that is shorter than the assistant needs. */
export function SettingDuration({ setting, advice, ...texts }: Props) {
  const isShort = useSettings(settings => secondsOf(settings, setting) < SHORT_SECONDS)
  return (
    <DurationGroup {...texts} advice={isShort && advice}>
      {durationUnits.map(unit => (
        <SettingPart key={unit} setting={setting} unit={unit} />
      ))}
    </DurationGroup>
  )
}

function SettingPart({ setting, unit }: { setting: DurationKey; unit: DurationUnit }) {
  const value = useSettings(settings => durationParts(settings, setting)[unit])
  return (
    <DurationPart
      unit={unit}
      value={value}
      onChange={typed => changeSettings(settings => withDurationPart(settings, setting, unit, typed))}
    />
  )
}
