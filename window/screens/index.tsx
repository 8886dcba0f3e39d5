import { IconHome, type IconProps } from '@tabler/icons-react'
import { type ComponentType, lazy } from 'react'
import type { ScreenId } from '../dashboard/index.ts'
import type { TextKey } from '../i18n/index.ts'

interface ScreenEntry {
  id: ScreenId
  label: TextKey
  /** The picture of its menu entry; a screen without one is reached from another screen. */
  Icon?: ComponentType<IconProps>
  Screen: ComponentType
}

/** The screens, in the order of the menu. */
export const screens: ScreenEntry[] = [
  { id: 'inicio', label: 'app.inicio', Icon: IconHome, Screen: lazy(() => import('./home/Home.tsx')) },
]
