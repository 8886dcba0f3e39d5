import type { OnOff } from '../../../shared/settings.ts'
import { useSetting } from '../../dashboard/index.ts'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import { Missing } from '../Missing.tsx'
import type { KeyOf } from './keys.ts'
import { isOn, SettingSwitch } from './SettingSwitch.tsx'

/** The settings whose switch is described by a text of its own. */
type Feature = { [K in KeyOf<boolean | OnOff>]: `features.${K}` extends TextKey ? K : never }[KeyOf<boolean | OnOff>]

/** The main switch of a feature on its own screen, and what does not happen while it is off. */
export function FeatureSwitch({ setting, off }: { setting: Feature; off?: TextKey | false }) {
  const translate = useTranslate()
  const isOff = !isOn(useSetting(setting))
  return (
    <SettingSwitch
      setting={setting}
      label={translate(`features.${setting}`)}
      description={isOff && off && <Missing>{translate(off)}</Missing>}
    />
  )
}
