import { Button, Loader, Text } from '@mantine/core'
import { Activity, Suspense } from 'react'
import { selectInstance, useDashboard } from './dashboard/index.ts'
import { useTranslate } from './i18n/index.ts'
import { ScreenGuard } from './ScreenGuard.tsx'
import classes from './Screens.module.css'
import { screens } from './screens/index.tsx'

/** All screens, of which one is on display: the others keep what was typed into them, and load while nobody waits. */
export function Screens() {
  const translate = useTranslate()
  const current = useDashboard(state => state.screen)
  const selected = useDashboard(state => state.selectedInstance)
  const ready = useDashboard(state => state.drafts.has(state.selectedInstance))
  return (
    <main className={classes.main}>
      {!ready && <Waiting />}
      {screens.map(({ id, label, Screen }) => (
        <Activity key={id} mode={ready && id === current ? 'visible' : 'hidden'}>
          <section id={id} aria-label={translate(label)}>
            <ScreenGuard account={selected} failure={<Failure retry={() => location.reload()} />}>
              <Suspense>
                <Screen />
              </Suspense>
            </ScreenGuard>
          </section>
        </Activity>
      ))}
    </main>
  )
}

/** In the place of the screens until the selected account's settings are there. */
function Waiting() {
  const missing = useDashboard(state => state.settingsMissing)
  const selected = useDashboard(state => state.selectedInstance)
  return missing ? <Failure retry={() => selectInstance(selected)} /> : <Loader className={classes.loader} />
}

function Failure({ retry }: { retry: () => void }) {
  const translate = useTranslate()
  return (
    <div className={classes.failure} role="alert">
      <Text>{translate('settings.missing')}</Text>
      <Button onClick={retry}>{translate('settings.retry')}</Button>
    </div>
  )
}
