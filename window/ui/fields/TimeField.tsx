import type { ComponentProps } from 'react'
import { WrittenField } from './WrittenField.tsx'

/** A time "HH:MM" that can be typed as people write it. The browser's own field would show some of them a 12-hour clock. */
export const TimeField = (props: ComponentProps<typeof WrittenField>) => <WrittenField placeholder="--:--" {...props} />
