import type { ComponentProps } from 'react'
import { defaultSettings } from '../../../shared/defaults.ts'
import type { InstanceSettings, OnOff } from '../../../shared/settings.ts'
import { changeSettings, useSetting } from '../../dashboard/index.ts'
import type { KeyOf } from './keys.ts'
import { SwitchField } from './SwitchField.tsx'

interface Props extends Pick<ComponentProps<typeof SwitchField>, 'label' | 'description' | 'disabled'> {
  setting: KeyOf<boolean | OnOff>
  /** What switching it on sets besides its own setting. */
  also?: Partial<InstanceSettings>
}

export function SettingSwitch({ setting, also, ...texts }: Props) {
  const on = isOn(useSetting(setting))
  return (
    <SwitchField
      {...texts}
      value={on}
      onChange={() =>
        changeSettings(settings => {
          const turnsOn = !isOn(settings[setting])
          return { ...(turnsOn && also), [setting]: switched(setting, turnsOn) }
        })
      }
    />
  )
}

export const isOn = (value: boolean | OnOff | undefined): boolean => value === true || value === 'habilitada'

/** Some switches are stored as words; the defaults tell which. */
function switched(setting: Props['setting'], on: boolean): boolean | OnOff {
  if (typeof defaultSettings[setting] !== 'string') return on
  return on ? 'habilitada' : 'desabilitada'
}
