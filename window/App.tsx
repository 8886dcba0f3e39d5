import { Notifications } from '@mantine/notifications'
import { Dialogs } from './dialogs/index.tsx'
import { GoesOn } from './GoesOn.tsx'
import { Screens } from './Screens.tsx'
import { TopBar } from './topbar/index.ts'
import toasts from './ui/toast.module.css'

/** The window's only view: the bar, the screens and the dialogs, all there as long as the page lives. */
export function App() {
  return (
    <>
      <Notifications position="top-left" limit={1} classNames={toasts} />
      <TopBar />
      <Screens />
      <GoesOn />
      <Dialogs />
    </>
  )
}
