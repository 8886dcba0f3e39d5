import { Button } from '@mantine/core'
import { useState } from 'react'
import {
  type ConnectionPhase,
  chatEngineOf,
  checkAssistant,
  currentSettings,
  type Hurdle,
  nextHurdle,
  openDialog,
  saveSettingsDraft,
  useDashboard,
} from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { send } from '../../shell.ts'

/** What the owner sees to next on the way to answered customers; nothing while the connection is under way by itself. */
export function useHurdle(phase: ConnectionPhase): Hurdle | undefined {
  const hurdle = useDashboard(({ drafts, selectedInstance, troubles }) => {
    const draft = drafts.get(selectedInstance)
    return draft && nextHurdle(draft, troubles.get(selectedInstance))
  })
  if (phase === 'connected') return hurdle
  const isUnpaired = phase === 'disconnected' || phase === 'pairing'
  return isUnpaired && hurdle !== 'service' ? hurdle : undefined
}

/** Whether the hurdle keeps customers from being answered at all. */
export const isSilencing = (hurdle?: Hurdle): boolean =>
  hurdle !== undefined && hurdle !== 'noInstructions' && hurdle !== 'unsavedInstructions'

/** Where an engine's account is topped up. */
const accountPages = {
  GPT: 'https://platform.openai.com/settings/organization/billing',
  GEMINI: 'https://aistudio.google.com/apikey',
  GROK: 'https://console.x.ai',
}

const openSettings = () => openDialog(chatEngineOf(currentSettings()))
const checkAgain = () => checkAssistant(useDashboard.getState().selectedInstance)

function topUp(): void {
  send('open-link', accountPages[chatEngineOf(currentSettings())])
  // The owner comes back with a new balance.
  addEventListener('focus', checkAgain, { once: true })
}

/** What the owner does about each hurdle. */
const steps: Record<Hurdle, () => unknown> = {
  noKey: openSettings,
  noInstructions: openSettings,
  key: openSettings,
  unsaved: saveSettingsDraft,
  unsavedInstructions: saveSettingsDraft,
  balance: topUp,
  service: checkAgain,
}

export function HurdleButton({ hurdle }: { hurdle: Hurdle }) {
  const translate = useTranslate()
  const [isBusy, setBusy] = useState(false)
  async function take() {
    setBusy(true)
    await steps[hurdle]()
    setBusy(false)
  }
  return (
    <Button loading={isBusy} onClick={take}>
      {translate(`steps.${hurdle}`)}
    </Button>
  )
}
