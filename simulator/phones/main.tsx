/*
 * Mounts the page in its theme with room for notifications, then starts the polling.
 */
import '@mantine/core/styles.css'
import '@mantine/notifications/styles.css'
import { MantineProvider } from '@mantine/core'
import { Notifications } from '@mantine/notifications'
import { createRoot } from 'react-dom/client'
import { theme } from '../../window/ui/theme.ts'
import { App } from './App.tsx'
import { keepUpToDate } from './world.ts'

createRoot(document.getElementById('root')!).render(
  <MantineProvider theme={theme} forceColorScheme="dark">
    <Notifications position="top-center" />
    <App />
  </MantineProvider>,
)
// The loop does not end by itself, so nothing awaits it.
void keepUpToDate()
