import { expect, test } from 'vitest'
import { newSettings } from '../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { copies } from './copies.ts'

const openings: [keyof typeof copies, Partial<InstanceSettings>, object][] = [
  ['GPT', { OPENAI_AI_MODEL: '', OPENAI_TEMPERATURE: 0 }, { OPENAI_AI_MODEL: 'gpt-6-luna', OPENAI_TEMPERATURE: 0 }],
  ['GPT', { OPENAI_HISTORY_CACHE: 0 }, { OPENAI_HISTORY_CACHE: 10 }],
  ['GPT', { OPENAI_AI_MODEL: 'gpt-of-long-ago' }, { OPENAI_AI_MODEL: 'gpt-of-long-ago' }],
  ['GEMINI', { GEMINI_MODEL: '' }, { GEMINI_MODEL: 'gemini-3.5-flash-lite' }],
  ['GROK', { GROK_MODEL: '' }, { GROK_MODEL: '' }],
]

test.each(openings)('the settings of %s that are stored as %o open as %o', (engine, stored, opened) => {
  expect(copies[engine]({ ...newSettings(), ...stored })).toMatchObject(opened)
})
