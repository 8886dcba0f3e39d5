import { expect, test } from 'vitest'
import { createWorld } from '../../simulator/testing.ts'

test('a new shop speaks the language that its owner chooses, and keeps the words that its customers know', async () => {
  const own = 'Ya estoy aquí otra vez.'
  const world = await createWorld({ settings: { OPENAI_KEY: 'key', MENSAGEM_APOS_ATIVAR_IA: own } })
  await world.saveSettings({ LANG: 'es' })
  const ana = world.phone('5491188887777', 'Ana')
  const answerTo = async (text: string) => {
    await ana.writes(text)
    await world.passes('30s')
    return ana.received.at(-1)
  }
  expect(await answerTo('Desactivar IA')).toBe('¡IA desactivada con éxito! ✅')

  await world.saveSettings({ AGENDAMENTO_FLAG: true })
  await world.saveSettings({ LANG: 'en' })
  expect(await answerTo('Activar IA')).toBe(own)
  expect(await answerTo('Desactivar IA')).toBe('The AI is off now! ✅')
})
