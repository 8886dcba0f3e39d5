import { expect, test } from 'vitest'
import type { AiEngine, InstanceSettings } from '../../../shared/settings.ts'
import { paint, type ScriptedAnswer, voiceNote } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'
import { apologies } from './apologies.ts'

const engines: AiEngine[] = ['GPT', 'GEMINI', 'GROK']
const withEach = <Row extends unknown[]>(rows: Row[]) =>
  rows.flatMap(row => engines.map((engine): [AiEngine, ...Row] => [engine, ...row]))

/** Four customers ask a shop: one writes, one speaks, one sends a picture, one speaks and writes. */
async function customersOf(AI_SELECTED: AiEngine, failure: ScriptedAnswer, settings: Partial<InstanceSettings> = {}) {
  const keys = { OPENAI_KEY: 'key', GEMINI_KEY: 'key', GROK_API_KEY: 'key' }
  const atOnce = { TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: '0' }
  const world = await createWorld({ settings: { AI_SELECTED, ...keys, ...atOnce, ...settings }, answers: [failure] })
  const numbers = ['5511988887777', '5511977776666', '5511966665555', '5511955554444']
  const [ana, bia, caio, duda] = numbers.map(number => world.phone(number))
  await ana!.writes('Quanto custa?')
  await bia!.sends({ audio: voiceNote('Quanto custa?'), ptt: true })
  await caio!.sends({ image: paint('bolo') })
  await duda!.sends({ audio: voiceNote('Quanto custa?'), ptt: true })
  await duda!.writes('E a entrega?')
  return { ...world, received: () => [ana, bia, caio, duda].map(customer => customer!.received.join(' ')) }
}

test.each(withEach([[{ status: 401 }], [{ status: 402 }]]))(
  '%s: without a usable key (%j) customers hear nothing',
  async (engine, failure) => {
    const { passes, received } = await customersOf(engine, failure)
    await passes('10m')
    expect(received()).toEqual(['', '', '', ''])
  },
)

const { answer, voiceNote: unheard, file: unseen } = apologies.pt

test.each(
  withEach<[ScriptedAnswer, within: string, apologies: string[]]>([
    [{ status: 400 }, '20s', [answer, unheard, unseen, answer]],
    [{ status: 503 }, '6m', [answer, unheard, answer, answer]],
    [{ delay: 3_600_000 }, '6m', [answer, unheard, answer, answer]],
  ]),
)('%s: a service that fails for good (%j) brings one apology within %s', async (engine, failure, within, expected) => {
  const { passes, received } = await customersOf(engine, failure)
  await passes(within)
  expect(received()).toEqual(expected)
  await passes('10m')
  expect(received()).toEqual(expected)
})

test.each(engines)('%s: a recording without a word is heard once', async engine => {
  const { passes, received, models } = await customersOf(engine, { kind: 'transcription', answer: '' })
  await passes('1m')
  expect(received()[1]).toBe(unheard)
  expect(models.requests).toHaveLength(5)
})

test.each(engines)('%s: nobody notices that a service is away for a minute', async engine => {
  const { passes, received, models } = await customersOf(engine, { status: 503 })
  await passes('1m')
  models.script(['Dez reais.'])
  await passes('1m')
  expect(received()).toEqual(['Dez reais.', 'Dez reais.', 'Dez reais.', 'Dez reais.'])
})

test.each<[LANG: string, keyof typeof apologies]>([
  ['en', 'en'],
  ['es_es', 'es'],
])('a shop whose language is %s apologises in it', async (LANG, language) => {
  const { passes, received } = await customersOf('GPT', { status: 400 }, { LANG })
  await passes('20s')
  const { answer, voiceNote, file } = apologies[language]
  expect(received()).toEqual([answer, voiceNote, file, answer])
})
