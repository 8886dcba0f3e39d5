import { IconHome, type IconProps } from '@tabler/icons-react'
import type { ComponentType } from 'react'
import type { ScreenId } from '../dashboard/index.ts'
import type { TextKey } from '../i18n/index.ts'
import Home from './home/Home.tsx'

interface ScreenEntry {
  id: ScreenId
  label: TextKey
  /** The picture of its menu entry; a screen without one is reached from another screen. */
  Icon?: ComponentType<IconProps>
  Screen: ComponentType
}

/** The screens, in the order of the menu. The first one comes with the page, the others load when that is there. */
export const screens: ScreenEntry[] = [{ id: 'inicio', label: 'app.inicio', Icon: IconHome, Screen: Home }]
