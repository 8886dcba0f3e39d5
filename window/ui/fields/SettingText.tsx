import { TextInput, type TextInputProps } from '@mantine/core'
import { changeSettings, useSetting } from '../../dashboard/index.ts'
import type { KeyOf } from './keys.ts'
import { LongText } from './LongText.tsx'
import { SecretInput } from './SecretInput.tsx'

interface Props extends Pick<TextInputProps, 'label' | 'description' | 'error' | 'placeholder' | 'inputWrapperOrder'> {
  setting: KeyOf<string>
  /** The number of lines that show at first; the field grows with its text. */
  lines?: number
  /** A key or a password, which only shows on request. */
  secret?: boolean
  /** For words that customers' messages are compared with: those come without blanks around them. */
  trimmed?: boolean
}

export function SettingText({ setting, lines, secret, trimmed, ...others }: Props) {
  const value = useSetting(setting) ?? ''
  const change = (typed: string) => changeSettings({ [setting]: typed })
  const texts = { ...others, onBlur: trimmed ? () => change(value.trim()) : undefined }
  if (lines) {
    return <LongText {...texts} lines={lines} value={value} onChange={event => change(event.target.value)} />
  }
  const Input = secret ? SecretInput : TextInput
  return <Input {...texts} value={value} onChange={event => change(event.target.value)} />
}
