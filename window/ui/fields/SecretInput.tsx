import { PasswordInput, type PasswordInputProps } from '@mantine/core'
import { useTranslate } from '../../i18n/index.ts'

/** A key or a password, which only shows on request. */
export function SecretInput(field: PasswordInputProps) {
  const translate = useTranslate()
  return (
    <PasswordInput
      {...field}
      visibilityToggleFocusable
      visibilityToggleButtonProps={{ 'aria-label': translate('engines.showKey') }}
    />
  )
}
