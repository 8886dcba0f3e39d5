import { usesSameService } from '../../shared/engines.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { isOfAssistant, type Trouble } from '../../shared/troubles.ts'
import { missingIn } from './engines.ts'
import type { Draft } from './store.ts'

/** What keeps an account's customers from being answered well. */
export type Hurdle = Trouble | 'noInstructions' | 'unsaved'

const lacks = { key: 'noKey', instructions: 'noInstructions' } as const

function lackOf(settings: InstanceSettings): Hurdle | undefined {
  const missing = missingIn(settings)
  return missing && lacks[missing]
}

/** The hurdle that the owner sees to next. Once his edits leave none, he has to save them. */
export function nextHurdle({ settings, saved }: Draft, trouble?: Trouble): Hurdle | undefined {
  if (!trouble && !lackOf(saved)) return undefined
  const isMended = isOfAssistant(trouble) && !usesSameService(settings, saved)
  return (isMended ? undefined : trouble) ?? lackOf(settings) ?? 'unsaved'
}
