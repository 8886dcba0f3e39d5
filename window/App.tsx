import { Notifications } from '@mantine/notifications'
import { useDeferredValue } from 'react'
import { Dialogs } from './dialogs/index.tsx'
import { GoesOn } from './GoesOn.tsx'
import { Screens } from './Screens.tsx'
import { TopBar } from './topbar/index.ts'
import toasts from './ui/toast.module.css'

/** The window's only view: the bar, the screens and the dialogs, all there as long as the page lives. */
export function App() {
  // Nobody opens one before the screen is there, and closed ones cost time as well.
  const isDrawn = useDeferredValue(true, false)
  return (
    <>
      <Notifications position="top-left" limit={1} classNames={toasts} />
      <TopBar />
      <Screens />
      <GoesOn />
      {isDrawn && <Dialogs />}
    </>
  )
}
