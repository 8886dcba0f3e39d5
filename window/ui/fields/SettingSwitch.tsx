import { Switch } from '@mantine/core'
import { type ReactNode, useId } from 'react'
import { defaultSettings } from '../../../shared/defaults.ts'
import type { InstanceSettings, OnOff } from '../../../shared/settings.ts'
import { changeSettings, useSetting } from '../../dashboard/index.ts'
import classes from './fields.module.css'
import type { KeyOf } from './keys.ts'

interface Props {
  setting: KeyOf<boolean | OnOff>
  label: ReactNode
  description?: ReactNode
  /** What each use of the switch sets besides its own setting. */
  also?: Partial<InstanceSettings>
}

export function SettingSwitch({ setting, label, description, also }: Props) {
  const id = useId()
  const on = isOn(useSetting(setting))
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
      checked={on}
      onChange={() => changeSettings(settings => ({ ...also, [setting]: switched(setting, !isOn(settings[setting])) }))}
    />
  )
}

const isOn = (value: boolean | OnOff | undefined): boolean => value === true || value === 'habilitada'

/** Some switches are stored as words; the defaults tell which. */
function switched(setting: Props['setting'], on: boolean): boolean | OnOff {
  if (typeof defaultSettings[setting] !== 'string') return on
  return on ? 'habilitada' : 'desabilitada'
}
