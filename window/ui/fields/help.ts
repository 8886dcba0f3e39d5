import type { InputWrapperProps } from '@mantine/core'

/** For fields side by side: below them, the help keeps no field from standing on one line with the others. */
export const helpBelow: InputWrapperProps['inputWrapperOrder'] = ['label', 'input', 'error', 'description']
