import { expect, test } from 'vitest'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { createWorld } from '../../../../simulator/testing.ts'

test.each<[Partial<InstanceSettings>, string | null]>([
  [{ OPENAI_KEY: 'key' }, null],
  [{ OPENAI_KEY: 'sk-wrong' }, 'key'],
  [{ OPENAI_KEY: '' }, 'key'],
  [{ AI_SELECTED: 'GEMINI', GEMINI_KEY: 'key' }, null],
  [{ AI_SELECTED: 'GEMINI', GEMINI_KEY: 'AIza-wrong' }, 'key'],
  [{ AI_SELECTED: 'GROK', GROK_API_KEY: 'key' }, null],
  [{ AI_SELECTED: 'GROK', GROK_API_KEY: 'xai-wrong', OPENAI_KEY: 'key' }, 'key'],
])('the owner is told whether the assistant with %j can answer', async (settings, trouble) => {
  const { window } = await createWorld({ paired: false, settings })
  expect(await window.call('check-assistant', 'default')).toBe(trouble)
})
