import type { ComponentType } from 'react'
import type { TextKey } from '../i18n/index.ts'
import { Home } from './home/Home.tsx'

interface ScreenEntry {
  id: string
  label: TextKey
  Screen: ComponentType
}

export const screens: ScreenEntry[] = [{ id: 'inicio', label: 'app.inicio', Screen: Home }]
