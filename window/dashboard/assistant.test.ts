import { expect, test } from 'vitest'
import type { AssistantTrouble } from '../../shared/assistant.ts'
import { newSettings } from '../../shared/defaults.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { type Hurdle, nextHurdle } from './assistant.ts'

type Settings = Partial<InstanceSettings>

const key = { OPENAI_KEY: 'key' }
const gpt = { ...key, OPENAI_ASSISTANT_INSTRUCTIONS: 'Venda pão.' }
const gemini = { AI_SELECTED: 'GEMINI', GEMINI_KEY: 'key', GEMINI_PROMPT: 'Venda pão.' } as const

const cases: [saved: Settings, edits: Settings, AssistantTrouble | undefined, Hurdle | undefined][] = [
  [{}, {}, undefined, 'noKey'],
  [{}, key, 'key', 'unsaved'],
  [key, {}, undefined, 'noInstructions'],
  [key, gpt, undefined, 'unsavedInstructions'],
  [key, { AI_SELECTED: 'GROK' }, undefined, 'noInstructions'],
  [key, gemini, undefined, 'unsavedInstructions'],
  [gpt, {}, undefined, undefined],
  [gpt, { AI_SELECTED: 'GEMINI' }, undefined, undefined],
  [gpt, {}, 'key', 'key'],
  [gpt, { OPENAI_KEY: 'key of today' }, 'key', 'unsaved'],
  [gpt, { AI_SELECTED: 'GEMINI' }, 'balance', 'noKey'],
  [gpt, gemini, 'balance', 'unsaved'],
  [{ AI_SELECTED: 'Ondrix' }, {}, undefined, undefined],
]

test.each(cases)('with %j saved, edited to %j, and the trouble "%s", the next hurdle is "%s"', (...each) => {
  const [changes, edits, trouble, hurdle] = each
  const saved = { ...newSettings(), ...changes }
  expect(nextHurdle({ saved, settings: { ...saved, ...edits } }, trouble)).toBe(hurdle)
})
