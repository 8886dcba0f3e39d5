import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import type { WorldOptions } from '../../../../simulator/index.ts'
import type { ScriptedAnswer } from '../../../../simulator/services/index.ts'
import { createWorld } from '../../../../simulator/testing.ts'

/** A shop that speaks with OpenAI on the first day on which its speech service is gone. */
async function shopAfterTheEnd({ settings, answers }: WorldOptions = {}) {
  const world = await createWorld({
    now: '2027-01-06T10:00:00-03:00',
    paired: false,
    settings: { OPENAI_KEY: 'key', VOZ_DO_ASSISTENTE: 'nova', INSTRUCOES_DE_VOZ: 'Fale com calma.', ...settings },
    answers,
  })
  const { openai } = await import('./index.ts')
  const asked = () => world.models.requests.map(({ method, path, body }) => ({ method, path, body }))
  return {
    ...world,
    asked,
    /** Counts the texts that were given to be read. */
    readings: () => asked().filter(({ body }) => (body as { type?: string }).type === 'response.create').length,
    async speak(text: string) {
      const sound = await readFile(await openai.speak({ text, messageId: 'A1', instanceId: 'default' }))
      expect(sound.toString('latin1', 0, 12)).toMatch(/^RIFF.{4}WAVE$/s)
      return (sound.length - 44) / 48_000
    },
  }
}

const text = 'Custa dez reais. Quer um?'

test('the realtime service takes over by itself, in the nearest voice, and only the first answer is refused', async () => {
  const { speak, asked } = await shopAfterTheEnd()
  for (let count = 0; count < 2; count++) expect(await speak(text)).toBe(2)
  const instructions = expect.stringMatching(/^Você é uma voz que lê.*\n\nFale com calma\.\n/)
  const output = { voice: 'marin', format: { type: 'audio/pcm', rate: 24_000 } }
  const session = { type: 'realtime', output_modalities: ['audio'], instructions, audio: { output } }
  const input = [{ type: 'message', role: 'user', content: [{ type: 'input_text', text }] }]
  const [refused, ...spoken] = asked()
  expect(refused).toMatchObject({ path: '/v1/audio/speech', body: { voice: 'nova' } })
  const reading = [
    { method: 'GET', path: '/v1/realtime', body: '' },
    { method: 'SEND', path: '/v1/realtime', body: { type: 'session.update', session } },
    {
      method: 'SEND',
      path: '/v1/realtime',
      body: { type: 'response.create', response: { conversation: 'none', input } },
    },
  ]
  expect(spoken).toEqual([...reading, ...reading])
})

test('a long text is read in pieces over one line', async () => {
  const { speak, asked, readings } = await shopAfterTheEnd()
  // Fifteen letters take a second.
  expect(await speak('Temos pão, bolo e café. '.repeat(150))).toBeCloseTo(240, -1)
  expect(readings()).toBe(3)
  expect(asked().filter(({ method }) => method === 'GET')).toHaveLength(1)
})

const spokenOnce = (answer: ScriptedAnswer): ScriptedAnswer[] => [{ kind: 'speech', ...answer }, { kind: 'speech' }]

test.each<[string, ScriptedAnswer, seconds: number, readings: number]>([
  ['announces what it reads', { preamble: 'Claro, vou ler para você agora mesmo.' }, 0, 1],
  ['loses the line', { breaksOff: true }, 1, 2],
  ['fails', { status: 500 }, 1, 2],
  ['has too much to do', { status: 429 }, 1, 2],
  ['stays silent', { delay: 60_000 }, 11, 2],
])('a text is read as it stands where the service first %s', async (_, answer, seconds, count) => {
  const { speak, passes, clock, readings } = await shopAfterTheEnd({ answers: spokenOnce(answer) })
  const start = clock.now().getTime()
  const speaking = speak(text).then(length => [length, Math.floor((clock.now().getTime() - start) / 1000)])
  await passes('30s')
  expect(await speaking).toEqual([2, seconds])
  expect(readings()).toBe(count)
})

test.each<[string, ScriptedAnswer, readings: number]>([
  ['has no balance', { status: 402 }, 1],
  ['does not let the key use the model', { status: 403, code: 'model_not_found' }, 1],
])('speech is given up where the service %s', async (_, answer, count) => {
  const { speak, readings } = await shopAfterTheEnd({ answers: [{ kind: 'speech', ...answer }] })
  await expect(speak(text)).rejects.toThrow()
  expect(readings()).toBe(count)
})

test('another key is refused without a second attempt', async () => {
  const { speak, saveSettings, asked } = await shopAfterTheEnd()
  await speak(text)
  await saveSettings({ OPENAI_KEY: 'sk-wrong' })
  const before = asked().length
  await expect(speak(text)).rejects.toMatchObject({ code: 'invalid_api_key' })
  expect(asked()).toHaveLength(before + 1)
})
