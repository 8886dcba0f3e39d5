import { expect, test } from 'vitest'
import { newSettings } from '../../shared/defaults.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import type { Trouble } from '../../shared/troubles.ts'
import { type Hurdle, nextHurdle } from './hurdle.ts'

type Settings = Partial<InstanceSettings>

const key = { OPENAI_KEY: 'key' }
const gpt = { ...key, OPENAI_ASSISTANT_INSTRUCTIONS: 'Venda pão.' }
const gemini = { AI_SELECTED: 'GEMINI', GEMINI_KEY: 'key', GEMINI_PROMPT: 'Venda pão.' } as const

const cases: [saved: Settings, edits: Settings, Trouble | undefined, Hurdle | undefined][] = [
  [{}, {}, undefined, 'noKey'],
  [{}, { AI_SELECTED: 'GEMINI' }, undefined, 'noKey'],
  [{}, key, undefined, 'noInstructions'],
  [{}, gpt, undefined, 'unsaved'],
  [key, {}, undefined, 'noInstructions'],
  [key, gpt, undefined, 'unsaved'],
  [gpt, {}, undefined, undefined],
  [gpt, { AI_SELECTED: 'GEMINI' }, undefined, undefined],
  [gpt, {}, 'refusedKey', 'refusedKey'],
  [gpt, { OPENAI_KEY: 'key of today' }, 'refusedKey', 'unsaved'],
  [gpt, { AI_SELECTED: 'GEMINI' }, 'noCredit', 'noKey'],
  [gpt, gemini, 'noCredit', 'unsaved'],
  [gpt, gemini, 'banned', 'banned'],
  [{ AI_SELECTED: 'Ondrix' }, {}, undefined, undefined],
]

test.each(cases)('with %j saved, edited to %j, and the trouble "%s", the next hurdle is "%s"', (...each) => {
  const [changes, edits, trouble, hurdle] = each
  const saved = { ...newSettings(), ...changes }
  expect(nextHurdle({ saved, settings: { ...saved, ...edits } }, trouble)).toBe(hurdle)
})
