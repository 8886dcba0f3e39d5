import type { ComponentProps } from 'react'
import { changeSettings, useSetting } from '../../dashboard/index.ts'
import { Choice } from './Choice.tsx'
import type { KeyOf } from './keys.ts'

interface Props extends Omit<ComponentProps<typeof Choice>, 'value' | 'onChoose'> {
  setting: KeyOf<string>
}

export function SettingChoice({ setting, ...choice }: Props) {
  const value = useSetting(setting) ?? ''
  return <Choice {...choice} value={value} onChoose={chosen => changeSettings({ [setting]: chosen })} />
}
