import { ClosedDialog } from './dialogs/ClosedDialog.tsx'
import { QrDialog } from './dialogs/QrDialog.tsx'
import { SystemDialogs } from './dialogs/system/index.ts'
import { useTranslate } from './i18n/index.ts'
import { screens } from './screens/index.tsx'
import { TopBar } from './TopBar.tsx'

/** The window's only view: the bar, the screens and the dialogs, all there as long as the page lives. */
export function App() {
  const translate = useTranslate()
  return (
    <>
      <TopBar />
      <main>
        {screens.map(({ id, label, Screen }) => (
          <section key={id} id={id} aria-label={translate(label)}>
            <Screen />
          </section>
        ))}
      </main>
      <QrDialog />
      <SystemDialogs />
      <ClosedDialog />
    </>
  )
}
