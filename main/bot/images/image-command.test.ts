/*
 * Plays the picture command through a simulated chat: a customer writes, time passes, and the
 * tests compare what reached him with the number of requests that the models got.
 */
import { expect, test } from 'vitest'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { createWorld } from '../../../simulator/testing.ts'
import { textsOf } from './texts.ts'

const { caption, drawing, failed, onlyWithGemini, usage } = textsOf.pt

const gemini = { AI_SELECTED: 'GEMINI', GEMINI_KEY: 'key' } as const

async function customerOf(settings: Partial<InstanceSettings>) {
  // No delay before the first message; a test's own settings come last and can replace this.
  const world = await createWorld({
    settings: { TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: '0', ...settings },
  })
  return Object.assign(world, { ana: world.phone('5511988887777', 'Ana') })
}

test('a customer orders a picture and gets it, in the words that were typed', async () => {
  const { ana, passes, models } = await customerOf(gemini)
  // The space and the capital letter must not hide the command, while the caption keeps the
  // capitals of the description.
  await ana.writes(' /Imagem Um gato em Paris')
  await passes('20s')
  expect(ana.inbox).toMatchObject([
    { kind: 'text', text: drawing },
    { kind: 'image', caption: caption('Um gato em Paris') },
  ])
  // One request means that the drawing was ordered and no chat model answered the same message as
  // well.
  expect(models.requests).toHaveLength(1)
})

test.each([
  ['without a description', gemini, '/imagem ', usage],
  ['from an engine that cannot draw', { OPENAI_KEY: 'key' }, '/imagem um gato', onlyWithGemini],
])('an order %s is explained', async (_, settings, order, explanation) => {
  const { ana, passes, models } = await customerOf(settings)
  await ana.writes(order)
  await passes('20s')
  expect(ana.received).toEqual([explanation])
  // Both orders are turned down before any model is asked.
  expect(models.requests).toHaveLength(0)
})

test('a picture that cannot be drawn ends in an apology without the words of the service, and the chat goes on', async () => {
  const { ana, passes, models } = await customerOf(gemini)
  const answer = "Permission denied: Consumer 'api_key:AIzaSyB' has been suspended."
  // The scripted answers are used in order: the refusal meets the drawing, the second one answers
  // 'Oi'.
  models.script([{ status: 403, answer }, { answer: 'Bom dia!' }])
  await ana.writes('/imagem um gato')
  await passes('20s')
  await ana.writes('Oi')
  await passes('20s')
  expect(ana.received).toEqual([drawing, failed, 'Bom dia!'])
})
