import type { TextInputProps } from '@mantine/core'
import type { NumericValue } from '../../../shared/settings.ts'
import { changeSettings, useSetting } from '../../dashboard/index.ts'
import type { KeyOf } from './keys.ts'
import { NumberField } from './NumberField.tsx'

interface Props
  extends Pick<TextInputProps, 'label' | 'description' | 'placeholder' | 'min' | 'max' | 'inputWrapperOrder'> {
  setting: KeyOf<NumericValue>
}

/** Stores the digits as they were typed. */
export function SettingNumber({ setting, ...field }: Props) {
  const value = useSetting(setting) ?? ''
  return <NumberField {...field} value={value} onChange={typed => changeSettings({ [setting]: typed })} />
}
