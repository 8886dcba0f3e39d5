/*
 * Runs the simulated services once for the whole file and talks to them through the real client
 * libraries, or through `fetch` where a test needs the bare HTTP exchange. Two tables hold most
 * cases: what a valid request is answered, and which error a faulty one raises in the client. The
 * tests after them follow state over several requests: stored conversations, the dates of models,
 * the script and the log of requests. All of them share the services, the clock and the script, so
 * these are put back before each test.
 */
import { GoogleGenAI, type ThinkingLevel } from '@google/genai'
import OpenAI from 'openai'
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { until } from '../testing.ts'
import { paint, startServices, voiceNote, wordsOf } from './index.ts'

// Only these two are faked, so the rest of the event loop keeps running and requests can finish. A
// wait that uses `setTimeout` ends only when a test moves the clock.
vi.useFakeTimers({ toFake: ['Date', 'setTimeout'] })
const services = await startServices()
const { addresses, script } = services
afterAll(services.close)
// Each test starts at the same noon with no script. The log is emptied in place, so the array that
// the services expose stays the same one.
beforeEach(() => {
  vi.setSystemTime('2026-12-31T12:00:00Z')
  services.requests.length = 0
  script([])
})

/**
 * The library would by itself repeat a request that fails with 429 or 5xx. That would use up the
 * next scripted entry, and its pause would wait on the faked clock, so retries are off.
 */
const openaiWith = (apiKey: string, baseURL = addresses.openai) => new OpenAI({ apiKey, baseURL, maxRetries: 0 })
const geminiWith = (apiKey: string) =>
  new GoogleGenAI({ apiKey, vertexai: false, apiVersion: 'v1beta', httpOptions: { baseUrl: addresses.gemini } })
/**
 * A key is valid here when it begins with "key"; the cases of refusal make clients with others.
 */
const openai = openaiWith('key')
/**
 * xAI is reached with the OpenAI library too, only at another address.
 */
const xai = openaiWith('key', addresses.xai)
const gemini = geminiWith('key')

const picture = `data:image/jpeg;base64,${paint('gato').toString('base64')}`
const note = voiceNote('Quanto custa?')
/**
 * The cast lets a case name a level as a plain string, including one that the model refuses.
 */
const thinking = (thinkingLevel: string) => ({ thinkingConfig: { thinkingLevel: thinkingLevel as ThinkingLevel } })
/**
 * Enough for an answer only together: the same 2048 tokens without the low level leave no text, as
 * the case "thinking too long" shows.
 */
const little = { ...thinking('LOW'), maxOutputTokens: 2048 }

/**
 * The request is spread last, so a case can replace the model or the input and keep the other
 * default.
 */
const respond = (request: Partial<OpenAI.Responses.ResponseCreateParamsNonStreaming>, client = openai) =>
  client.responses.create({ model: 'gpt-6-luna', input: 'Oi', ...request })
const chat = (client: OpenAI, model: string, content: OpenAI.ChatCompletionUserMessageParam['content'], more = {}) =>
  client.chat.completions.create({ model, messages: [{ role: 'user', content }], ...more })
const transcribe = (file: File, more = {}) =>
  openai.audio.transcriptions.create({ file, model: 'whisper-1', language: 'pt', ...more })
/**
 * Spread over the defaults of `transcribe`. The explicit `undefined` takes `language` out of the
 * form, since this model is given the list `languages` instead.
 */
const successor = { model: 'gpt-transcribe', language: undefined, languages: ['pt'] }
/**
 * The fields go out in the order in which the case writes them. That order matters: a form whose
 * file comes before its language is refused.
 */
async function hear(fields: Record<string, string | File>) {
  const body = new FormData()
  for (const [name, value] of Object.entries(fields)) body.append(name, value)
  return xai.post<{ text: string }>('/stt', { body })
}
const speak = (voice: string, model = 'gpt-4o-mini-tts') =>
  openai.audio.speech.create({ model, voice, input: 'Olá, Ana!', instructions: '' })
const generate = (model: string, config = {}, client = gemini) =>
  client.models.generateContent({ model, contents: 'Oi', config })
/**
 * The type is stated apart from the bytes, so a case can make the two disagree.
 */
const generateFrom = (mimeType: string, bytes: Buffer) =>
  gemini.models.generateContent({
    model: 'gemini-3.8-flash',
    contents: [
      { role: 'user', parts: [{ inlineData: { mimeType, data: bytes.toString('base64') } }, { text: 'O que é?' }] },
    ],
    config: little,
  })
/**
 * The data URL claims a PDF whatever the bytes are, so a wrong file gets as far as the check of
 * its content.
 */
const document = (bytes: Buffer): OpenAI.Responses.ResponseInput => [
  {
    role: 'user',
    content: [
      { type: 'input_file', filename: 'a.pdf', file_data: `data:application/pdf;base64,${bytes.toString('base64')}` },
      { type: 'input_text', text: 'Analise o arquivo.' },
    ],
  },
]

const image = { type: 'image_url' as const, image_url: { url: picture, detail: 'high' as const } }
/**
 * What a model answers to "Oi" when nothing is scripted; it also shows that a scripted entry did
 * not apply.
 */
const greeting = 'Olá! Como posso ajudar?'

describe('what the client libraries are answered', () => {
  const speech = {
    responseModalities: ['AUDIO'],
    speechConfig: { voiceConfig: { prebuiltVoiceConfig: { voiceName: 'Kore' } } },
  }
  // Each entry holds a function, so its request goes out inside the test, after the reset. With
  // one token the greeting ends after four letters, at "Olá!". The recording from Gemini is read
  // as latin1, one character for each byte, so that a pattern can search binary data; its `s` flag
  // lets the dot match bytes that are line breaks.
  const cases: [string, () => Promise<unknown>, unknown][] = [
    [
      'OpenAI, quick',
      async () => (await respond({ temperature: 0.7, reasoning: { effort: 'none' } })).output_text,
      greeting,
    ],
    ['OpenAI, thinking', async () => (await respond({ model: 'gpt-6.2-sol' })).output_text, greeting],
    ['OpenAI, older', async () => (await respond({ model: 'gpt-4o', temperature: 0.7 })).output_text, greeting],
    [
      'OpenAI, document',
      async () => (await respond({ input: document(Buffer.from('%PDF-1.7')) })).output_text,
      /documento/,
    ],
    ['OpenAI, picture', async () => textOf(await chat(openai, 'gpt-6-luna', [image])), /imagem/],
    ['OpenAI, voice note', async () => (await transcribe(new File([note], 'a.ogg'))).text, 'Quanto custa?'],
    [
      'OpenAI, voice note, successor',
      async () => (await transcribe(new File([note], 'a.oga'), successor)).text,
      'Quanto custa?',
    ],
    ['OpenAI, speech', async () => wordsOf(Buffer.from(await (await speak('coral')).arrayBuffer())), 'Olá, Ana!'],
    [
      'xAI, chat',
      async () => textOf(await chat(xai, 'grok-4.7', 'Oi', { temperature: 0.7, reasoning_effort: 'low' })),
      greeting,
    ],
    [
      'xAI, few tokens',
      async () => (await chat(xai, 'grok-4.7', 'Oi', { max_completion_tokens: 1 })).choices[0],
      expect.objectContaining({ finish_reason: 'length', message: expect.objectContaining({ content: 'Olá!' }) }),
    ],
    [
      'xAI, voice note',
      async () => (await hear({ language: 'pt', format: 'true', file: new File([note], 'a.ogg') })).text,
      'Quanto custa?',
    ],
    ['xAI, picture', async () => textOf(await chat(xai, 'grok-4.3', [image])), /imagem/],
    ['Gemini, chat', async () => (await generate('gemini-3.8-flash', little)).text, greeting],
    [
      'Gemini, thinking too long',
      async () => (await generate('gemini-3.8-flash', { maxOutputTokens: 2048 })).text,
      undefined,
    ],
    ['Gemini, voice note', async () => (await generateFrom('audio/ogg', note)).text, 'Quanto custa?'],
    ['Gemini, picture', async () => (await generateFrom('image/png', paint('gato'))).text, /imagem/],
    [
      'Gemini, speech',
      async () => Buffer.from((await generate('gemini-3.8-flash-tts', speech)).data!, 'base64').toString('latin1'),
      /^RIFF.{4}WAVEfmt .*data.*\{"says":"Oi"\}.*C2PA/s,
    ],
    ['Gemini, painting', async () => (await generate('gemini-3.1-flash-image')).data, paint('Oi').toString('base64')],
  ]
  // The table above can use this before its declaration, because its functions run only once the
  // tests do.
  const textOf = (completion: OpenAI.ChatCompletion) => completion.choices[0]?.message.content
  // A pattern needs a text to match. Everything else is compared as a value, which also covers
  // `undefined` and the partial object of the case with few tokens.
  test.each(cases)('%s', async (_, ask, expected) => {
    const answer = await ask()
    if (expected instanceof RegExp) expect(answer).toMatch(expected)
    else expect(answer).toEqual(expected)
  })
})

describe('what is refused', () => {
  // The bytes lack the beginning of a PDF, so `readDocument` refuses them although the data URL
  // names that type.
  const noPdf = document(Buffer.from('PK'))
  // The real voice note stands in front, so the file still begins like a recording. The zeros
  // bring it above 25 * 2 ** 20 bytes by the length of the note.
  const large = new File([note, Buffer.alloc(25 * 2 ** 20)], 'a.ogg')
  // The third element lists only the fields of the client's error that matter; others may be
  // there. The default model refuses a temperature here but takes one in the case "OpenAI, quick",
  // where the effort is 'none'. The long text has 1,600,001 letters, which at four letters a token
  // is 400,000.25 tokens.
  const cases: [string, () => Promise<unknown>, object][] = [
    ['OpenAI, wrong key', () => respond({}, openaiWith('sk-wrong')), { status: 401, code: 'invalid_api_key' }],
    ['OpenAI, no key', () => respond({}, openaiWith(' ')), { status: 401, code: null }],
    ['OpenAI, unknown model', () => respond({ model: 'gpt-9' }), { status: 400, code: 'model_not_found' }],
    ['OpenAI, retired model', () => chat(openai, 'gpt-5', 'Oi'), { status: 404, code: 'model_not_found' }],
    ['OpenAI, temperature', () => respond({ temperature: 0.7 }), { status: 400, param: 'temperature' }],
    [
      'OpenAI, no "none"',
      () => respond({ model: 'gpt-6.2-sol', reasoning: { effort: 'none' } }),
      { param: 'reasoning.effort' },
    ],
    [
      'OpenAI, effort of a model that does not think',
      () => chat(openai, 'gpt-4o', 'Oi', { reasoning_effort: 'none' }),
      { param: 'reasoning_effort' },
    ],
    ['OpenAI, unknown response', () => respond({ previous_response_id: 'resp_1' }), { param: 'previous_response_id' }],
    ['OpenAI, unknown field', () => chat(openai, 'gpt-4o', 'Oi', { tokens: 5 }), { status: 400, param: 'tokens' }],
    ['OpenAI, no PDF', () => respond({ input: noPdf }), { status: 400, code: 'invalid_value' }],
    [
      'OpenAI, no picture',
      () => chat(openai, 'gpt-4o', [{ ...image, image_url: { url: 'data:image/png;base64,' } }]),
      { code: 'invalid_image_format' },
    ],
    ['OpenAI, no recording', () => transcribe(new File(['abc'], 'a.wav')), { status: 400 }],
    ['OpenAI, another ending', () => transcribe(new File([note], 'a.wav')), { status: 400, param: 'file' }],
    ['OpenAI, unknown ending', () => transcribe(new File([note], 'a.opus')), { status: 400, param: 'file' }],
    [
      'OpenAI, language of the other model',
      () => transcribe(new File([note], 'a.ogg'), { languages: ['pt'] }),
      { status: 400, param: 'languages[]' },
    ],
    ['OpenAI, large recording', () => transcribe(large), { status: 413 }],
    [
      'OpenAI, long text',
      () => respond({ input: 'a'.repeat(1_600_001) }),
      { status: 400, code: 'context_length_exceeded' },
    ],
    ['OpenAI, unknown voice', () => speak('Kore'), { status: 400, param: 'voice' }],
    ['xAI, wrong key', () => chat(openaiWith('xai-wrong', addresses.xai), 'grok-4.7', 'Oi'), { status: 400 }],
    ['xAI, retired model', () => chat(xai, 'grok-2-latest', 'Oi'), { status: 404 }],
    ['xAI, blank message', () => chat(xai, 'grok-4.7', ''), { status: 400 }],
    [
      'xAI, no "none"',
      () => chat(xai, 'grok-4.7', 'Oi', { reasoning_effort: 'none' }),
      { status: 400, message: expect.stringContaining("'none' is not supported") },
    ],
    [
      'xAI, effort of a model that does not think',
      () => chat(xai, 'grok-4.20-non-reasoning', 'Oi', { reasoning_effort: 'none' }),
      { status: 400 },
    ],
    ['xAI, file before its language', () => hear({ file: new File([note], 'a'), language: 'pt' }), { status: 400 }],
    [
      'Gemini, wrong key',
      () => generate('gemini-3.8-flash', {}, geminiWith('AIza')),
      { status: 400, message: expect.stringContaining('API key not valid') },
    ],
    [
      'Gemini, retired model',
      () => generate('gemini-2.5-flash'),
      { status: 404, message: expect.stringContaining('NOT_FOUND') },
    ],
    [
      'Gemini, model for old keys',
      () => generate('gemini-2.5-flash-lite'),
      { status: 404, message: expect.stringContaining('new users') },
    ],
    ['Gemini, too little thinking', () => generate('gemini-3.8-flash', thinking('MINIMAL')), { status: 400 }],
    [
      'Gemini, speech of a chat model',
      () => generate('gemini-3.8-flash', { responseModalities: ['AUDIO'] }),
      { status: 400 },
    ],
    ['Gemini, broken picture', () => generateFrom('image/png', Buffer.from('abc')), { status: 400 }],
    ['Gemini, another type', () => generateFrom('audio/wav', note), { status: 400 }],
  ]
  // `rejects` also fails the test when a request is answered after all.
  test.each(cases)('%s', async (_, ask, error) => {
    await expect(ask()).rejects.toMatchObject(error)
  })
})

// The second request comes on day 29 and is answered. One more day makes the first response
// exactly 30 days old, which is refused. Going on from a response stores a new one and does not
// renew the old one, so the same id is used both times.
test('a response can be continued for 30 days', async () => {
  const { id } = await respond({})
  vi.advanceTimersByTime(29 * 24 * 3_600_000)
  await respond({ previous_response_id: id })
  vi.advanceTimersByTime(24 * 3_600_000)
  await expect(respond({ previous_response_id: id })).rejects.toMatchObject({ code: 'previous_response_not_found' })
})

// No effort is given, so the first model thinks and its response is stored with thoughts. The
// second has no efforts and is refused for that, not for an unknown id.
test('a model that does not think cannot go on where another one thought', async () => {
  const { id } = await respond({ model: 'gpt-6.2-sol' })
  await expect(respond({ model: 'gpt-4o', previous_response_id: id })).rejects.toMatchObject({ status: 400 })
})

// The services run in this process and see the faked date. The days are counted in UTC: at 23:00
// on the 5th the model still speaks, an hour later it is gone.
test('a model is served to the end of its last day, and nobody speaks from 6 January on', async () => {
  vi.setSystemTime('2027-01-05T23:00:00Z')
  await speak('coral', 'tts-1')
  vi.setSystemTime('2027-01-06T00:00:00Z')
  for (const model of ['tts-1', 'gpt-4o-mini-tts', 'gpt-realtime-2.1-mini']) {
    await expect(speak('coral', model)).rejects.toMatchObject({ status: 404 })
  }
})

describe('scripted answers', () => {
  const ask = async (input: string) => (await respond({ input })).output_text

  test('the first that fits answers; those for the same requests answer in order, and the last one stays', async () => {
    // The entry for "Preço" is the only one with its conditions, so it is never used up. The two
    // plain strings have the same conditions: "Um" leaves the script after its first answer, and
    // "Dois" stays for the rest.
    script([{ contains: 'Preço', answer: 'R$ 10' }, 'Um', 'Dois'])
    const answers = [
      await ask('qual o preço?'),
      await ask('oi'),
      await ask('e o preço?'),
      await ask('oi'),
      await ask('oi'),
    ]
    expect(answers).toEqual(['R$ 10', 'Um', 'R$ 10', 'Dois', 'Dois'])
  })

  test('a failure sounds like the service that fails', async () => {
    // Three entries with the same conditions, used one after the other. The empty one scripts
    // nothing, so the usual greeting comes back.
    script([{ status: 402 }, { status: 429, retryAfter: 20 }, {}])
    // The script says 402, but OpenAI reports an empty balance as a 429 with a code of its own.
    await expect(ask('oi')).rejects.toMatchObject({ status: 429, code: 'insufficient_quota' })
    // The `catch` turns the error into the value, because its headers are to be read.
    const { headers } = await ask('oi').catch(error => error)
    expect(headers.get('retry-after')).toBe('20')
    expect(await ask('oi')).toBe(greeting)
    // Only Gemini is named, so OpenAI goes on answering as usual at the end of this test. Gemini
    // gives the wait in the body of the error, not just as a number of seconds.
    script([{ service: 'gemini', status: 429, retryAfter: 20 }])
    const retryInfo = expect.stringMatching(/quota.*"retryDelay":"20s"/)
    await expect(generate('gemini-3.8-flash')).rejects.toMatchObject({ message: retryInfo })
    expect(await ask('oi')).toBe(greeting)
  })

  test('an answer is no transcription unless it says so', async () => {
    // An answer without a `kind` counts as a reply, so the transcription passes over the first
    // entry and takes the second. The two differ in kind, so neither uses up the other.
    script(['Custa R$ 10.', { kind: 'transcription', answer: 'Bom dia' }])
    const recording = new File([note], 'a.ogg')
    expect([(await transcribe(recording)).text, await ask('oi')]).toEqual(['Bom dia', 'Custa R$ 10.'])
  })

  test('a delayed answer waits for the clock', async () => {
    // The service has to be named: an entry without one never applies to webhooks.
    script([{ service: 'hooks', delay: 60_000 }])
    // Not awaited yet, because the answer cannot come before the clock moves.
    const answer = fetch(addresses.hooks)
    // The request must have arrived before the clock is moved. A delay that starts afterwards
    // would wait for a further minute that never passes.
    await until(() => services.requests.length > 0)
    vi.advanceTimersByTime(60_000)
    expect((await answer).status).toBe(200)
  })
})

test('every request is recorded, without its key', async () => {
  await transcribe(new File([note], 'a.ogg'))
  // The key stands in the address here, while the OpenAI client sends its key in a header; neither
  // may reach the log. The answer does not matter, since `fetch` raises no error for a refused
  // request.
  await fetch(`${addresses.gemini}/v1beta/models/imagen-4.0-generate-001:predict?key=key-secret`, { method: 'POST' })
  await fetch(`${addresses.hooks}/pedidos?loja=1`, { method: 'POST', body: '{"id":7}' })
  const at = new Date('2026-12-31T12:00:00Z')
  // A `File` made without a type is sent as `application/octet-stream`.
  const file = { name: 'a.ogg', mimetype: 'application/octet-stream', base64: note.toString('base64') }
  // The number of requests and their order must match, but each may have more fields than are
  // listed. Values of a query stay text, while the JSON body arrives as a record.
  expect(services.requests).toMatchObject([
    { at, service: 'openai', method: 'POST', path: '/v1/audio/transcriptions', body: { file, language: 'pt' } },
    { service: 'gemini', path: '/v1beta/models/imagen-4.0-generate-001:predict', query: {} },
    { service: 'hooks', path: '/pedidos', query: { loja: '1' }, body: { id: 7 } },
  ])
  // The comparison above lets additional fields through, so the whole log is searched for the word
  // that every key used here contains.
  expect(JSON.stringify(services.requests)).not.toContain('key')
})

// The same request goes to both addresses, so only the service and the key make the difference.
test('Ondrix answers who has a key, webhooks are always taken', async () => {
  const post = (address: string, key: string) =>
    fetch(address, {
      method: 'POST',
      headers: { 'x-api-key': key },
      body: JSON.stringify({ message: 'Oi', messageServiceId: '5511988887777@s.whatsapp.net' }),
    })
  expect(await (await post(addresses.ondrix, 'key')).json()).toEqual({ response: greeting })
  expect((await post(addresses.ondrix, 'wrong')).status).toBe(401)
  // This failure names no service and so passes the webhook by. The next script names it, and the
  // same request fails.
  script([{ status: 500 }])
  expect((await post(addresses.hooks, '')).status).toBe(200)
  script([{ service: 'hooks', status: 500 }])
  expect((await post(addresses.hooks, '')).status).toBe(500)
})
