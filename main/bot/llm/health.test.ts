import { expect, test } from 'vitest'
import type { InstanceSettings } from '../../../shared/settings.ts'
import type { WorldOptions } from '../../../simulator/index.ts'
import { createWorld } from '../../../simulator/testing.ts'
import { openWindow } from '../../../simulator/window.ts'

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

async function shopWith(answers: WorldOptions['answers']) {
  const firstMessage = { TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: '0' }
  const world = await createWorld({ settings: { AI_SELECTED: 'GEMINI', GEMINI_KEY: 'key', ...firstMessage }, answers })
  await world.phone('5511988887777', 'Ana').writes('Oi')
  await world.passes('40s')
  const hears = async () => (await world.window.hears('assistant-trouble'))[0].trouble
  return { ...world, hears }
}

test('a customer who gets no answer shows the owner that the balance is used up, until it is there again', async () => {
  const { hears, window, windowAddress, models } = await shopWith([{ status: 402 }])
  expect(await hears()).toBe('balance')
  expect(await window.call('check-assistant', 'default')).toBe('balance')
  const reloaded = await openWindow(windowAddress)
  expect(await reloaded.hears('assistant-trouble')).toEqual([{ instanceId: 'default', trouble: 'balance' }])
  reloaded.close()
  models.script([])
  expect(await window.call('check-assistant', 'default')).toBeNull()
  expect(await hears()).toBeNull()
})

test('an outage is a trouble that ends by itself, and a hiccup is none', async () => {
  const { hears, models, passes, phone } = await shopWith([{ status: 503 }, 'Olá!'])
  models.script([{ status: 503 }])
  await phone('5511988887777').writes('Tem bolo?')
  await passes('40s')
  models.script([])
  await passes('5m')
  expect([await hears(), await hears()]).toEqual(['service', null])
})
