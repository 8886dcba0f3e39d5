import type { OnOff } from '../../../shared/settings.ts'
import { useSetting } from '../../dashboard/index.ts'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import { Missing } from '../Missing.tsx'
import type { KeyOf } from './keys.ts'
import { isOn, SettingSwitch } from './SettingSwitch.tsx'

/** The settings whose switch is described by a text of its own. */
type Feature = { [K in KeyOf<boolean | OnOff>]: `features.${K}` extends TextKey ? K : never }[KeyOf<boolean | OnOff>]

interface Props {
  setting: Feature
  /** What does not happen while it is off. */
  off?: TextKey | false
  /** What keeps it from its work while it is on. */
  missing?: TextKey | false
}

/** The main switch of a feature on its own screen. */
export function FeatureSwitch({ setting, off, missing }: Props) {
  const translate = useTranslate()
  const fault = isOn(useSetting(setting)) ? missing : off
  return (
    <SettingSwitch
      setting={setting}
      label={translate(`features.${setting}`)}
      description={fault && <Missing>{translate(fault)}</Missing>}
    />
  )
}
