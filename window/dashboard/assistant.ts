import type { AssistantTrouble } from '../../shared/assistant.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { call } from '../shell.ts'
import { keyOf, missingIn } from './engines.ts'
import { type Draft, useDashboard } from './store.ts'

/** What keeps an account's customers from being answered well. */
export type Hurdle = 'noKey' | 'unsaved' | 'noInstructions' | 'unsavedInstructions' | AssistantTrouble

/** The one that the owner takes next. Customers are answered by what is saved; his edits may hold what that lacks. */
export function nextHurdle({ settings, saved }: Draft, trouble?: AssistantTrouble): Hurdle | undefined {
  if (trouble || missingIn(saved) === 'key') {
    if (missingIn(settings) === 'key') return 'noKey'
    return trouble && usesSameService(settings, saved) ? trouble : 'unsaved'
  }
  if (!missingIn(saved)) return undefined
  return missingIn(settings) ? 'noInstructions' : 'unsavedInstructions'
}

export const usesSameService = (one: InstanceSettings, other: InstanceSettings): boolean =>
  one.AI_SELECTED === other.AI_SELECTED && keyOf(one) === keyOf(other)

export function setTrouble(instanceId: string, trouble: AssistantTrouble | null): void {
  useDashboard.setState(({ troubles }) => {
    const changed = new Map(troubles)
    if (trouble) changed.set(instanceId, trouble)
    else changed.delete(instanceId)
    return { troubles: changed }
  })
}

/** Has the main process ask the service whether it answers the account; nobody waits for it. */
export async function checkAssistant(instanceId: string): Promise<void> {
  const saved = useDashboard.getState().drafts.get(instanceId)?.saved
  // An account without a key has no service yet.
  if (saved && missingIn(saved) === 'key') return
  const trouble = await call('check-assistant', instanceId).catch(() => undefined)
  if (trouble !== undefined) setTrouble(instanceId, trouble)
}
