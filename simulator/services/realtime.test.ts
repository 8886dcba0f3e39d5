import { afterAll, beforeEach, describe, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { type ScriptedAnswer, startServices } from './index.ts'

const services = await startServices()
afterAll(services.close)
beforeEach(() => services.script([]))

interface Event {
  type: string
  error?: { code: string; param?: string }
  response?: { status: string; status_details?: object; output: { content: { transcript: string }[] }[] }
  delta?: string
}

const usualHeaders = { Authorization: 'Bearer key' }

/** Says these things one after the other, and gives what was heard until the end of a response, a fault or the line. */
async function talk(sayings: object[], { model = 'gpt-realtime-2.1-mini', headers = usualHeaders as object } = {}) {
  const address = `${services.addresses.openai.replace('http', 'ws')}/realtime?model=${model}`
  const line = new WebSocket(address, { headers: { ...headers } })
  const events: Event[] = []
  const closed = new Promise<number>((resolve, reject) => line.once('close', resolve).once('error', reject))
  line.on('message', data => {
    const event: Event = JSON.parse(String(data))
    events.push(event)
    if (/^session\.(created|updated)$/.test(event.type)) line.send(JSON.stringify(sayings.shift()))
    if (event.type === 'response.done' || event.error) setTimeout(() => line.close(1000), 20)
  })
  const code = await closed
  return { code, events, last: events.at(-1) }
}

const update = (session: object) => ({ type: 'session.update', session: { type: 'realtime', ...session } })
const reading = update({ instructions: 'Leia em voz alta, palavra por palavra.' })
const say = (text: string, more = {}) => ({
  type: 'response.create',
  response: { input: [{ type: 'message', role: 'user', content: [{ type: 'input_text', text }] }], ...more },
})
const transcripts = ({ response }: Event) => response?.output.map(({ content }) => content[0]!.transcript)

test('a text is read aloud in many pieces where that is ordered, and else answered', async () => {
  const { events, last } = await talk([reading, say('Você vem?')])
  expect(transcripts(last!)).toEqual(['Você vem?'])
  const sounds = events.flatMap(({ type, delta }) => (type === 'response.output_audio.delta' ? delta! : []))
  expect(Buffer.concat(sounds.map(sound => Buffer.from(sound, 'base64')))).toHaveLength(96_000)
  expect(transcripts((await talk([update({}), say('Oi')])).last!)).toEqual(['Olá! Como posso ajudar?'])
})

test.each<[string, object, { code: string; param?: string }]>([
  [
    'an old voice',
    update({ audio: { output: { voice: 'nova' } } }),
    { code: 'invalid_value', param: 'session.audio.output.voice' },
  ],
  ['an unknown field', update({ voice: 'coral' }), { code: 'unknown_parameter', param: 'session.voice' }],
  ['no type', { type: 'session.update', session: {} }, { code: 'missing_required_parameter', param: 'session.type' }],
  ['an unknown event', { type: 'session.create' }, { code: 'invalid_value', param: 'type' }],
])('%s is refused, and the line stays open', async (_, event, error) => {
  expect(await talk([event])).toMatchObject({ code: 1000, last: { type: 'error', error } })
})

describe('a line that is closed', () => {
  test.each([
    ['a wrong key', { headers: { Authorization: 'Bearer sk-wrong' } }, 3000, 'invalid_api_key'],
    ['the beta header', { headers: { ...usualHeaders, 'OpenAI-Beta': 'realtime=v1' } }, 4000, 'unsupported_beta'],
    ['an unknown model', { model: 'gpt-4o-mini-tts' }, 4000, 'invalid_model'],
  ])('for %s', async (_, connection, code, fault) => {
    expect(await talk([], connection)).toMatchObject({ code, events: [{ error: { code: fault } }] })
  })

  test('without a key there is none', async () => {
    await expect(talk([], { headers: {} })).rejects.toThrow('401')
  })
})

test.each<[ScriptedAnswer, object]>([
  [{ status: 402 }, { code: 1013, last: { error: { code: 'insufficient_quota' } } }],
  [{ status: 403, code: 'model_not_found' }, { code: 4004 }],
  [{ breaksOff: true }, { code: 1006 }],
  [
    { status: 429 },
    {
      code: 1000,
      last: { response: { status: 'failed', status_details: { error: { code: 'rate_limit_exceeded' } } } },
    },
  ],
])('it fails as scripted: %j', async (scripted, outcome) => {
  services.script([scripted])
  expect(await talk([reading, say('Oi')])).toMatchObject(outcome)
})

test('it talks before the answer as scripted, and no longer than it may', async () => {
  services.script([{ preamble: 'Claro!' }])
  const { last } = await talk([reading, say('Bom dia!', { max_output_tokens: 4 })])
  expect(transcripts(last!)).toEqual(['Claro!', 'Bo'])
  expect(last!.response!.status).toBe('incomplete')
})
