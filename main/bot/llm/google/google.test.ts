import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { describe, expect, test } from 'vitest'
import type { WorldOptions } from '../../../../simulator/index.ts'
import { speechAsWav } from '../../../../simulator/services/audio.ts'
import { paint, voiceNote } from '../../../../simulator/services/index.ts'
import { createWorld } from '../../../../simulator/testing.ts'

const ana = { chatId: '5511988887777@s.whatsapp.net', instanceId: 'default' }
const says = (currentMessage: string) => ({ ...ana, currentMessage })

interface Body {
  contents: { role: string; parts: object[] }[]
  generationConfig: Record<string, unknown>
}

async function geminiWith({ settings, ...options }: WorldOptions = {}) {
  const standard = { GEMINI_KEY: 'key-of-the-shop', GEMINI_MODEL: 'gemini-3.8-flash', LANG: 'pt_br' }
  const world = await createWorld({ paired: false, settings: { ...standard, ...settings }, ...options })
  const { gemini } = await import('./index.ts')
  return {
    ...world,
    gemini,
    bodies: () => world.models.requests.map(({ body }) => body as Body),
    models: () => world.models.requests.map(({ path }) => /models\/(.*):/.exec(path)![1]),
  }
}

const user = (words: string) => ({
  role: 'user',
  parts: [{ text: expect.stringMatching(new RegExp(`em 04/01/2027, 10:0\\d:\\d\\d - "${words}"\n\n`)) }],
})
const model = (text: string) => ({ role: 'model', parts: [{ text }] })

const answering = {
  generationConfig: {
    maxOutputTokens: 2048,
    responseMimeType: 'text/plain',
    thinkingConfig: { thinkingLevel: 'LOW' },
  },
  safetySettings: ['HARASSMENT', 'HATE_SPEECH', 'SEXUALLY_EXPLICIT', 'DANGEROUS_CONTENT'].map(harm => ({
    category: `HARM_CATEGORY_${harm}`,
    threshold: 'BLOCK_MEDIUM_AND_ABOVE',
  })),
}

test('a chat goes on where it was, in writing and by voice, until its instance is reset', async () => {
  const { gemini, saveSettings, bodies } = await geminiWith({
    settings: { GEMINI_PROMPT: 'Você atende na Padaria Sol.' },
    answers: [' Olá!\n', 'R$ 10', 'Oi!'],
  })
  expect(await gemini.reply(says('Oi'))).toBe('Olá!')
  await saveSettings({ GEMINI_PROMPT: '' })
  expect(await gemini.replyToVoice(says('Quanto custa?'))).toBe('R$ 10')
  await gemini.clearSessions('ault')
  await gemini.reply({ ...says('E a entrega?'), chatName: 'Ana' })
  await gemini.clearSessions('default')
  await gemini.reply(says('Oi'))

  const told = (text: RegExp) => ({ parts: [{ text: expect.stringMatching(text) }], role: 'user' })
  const exchanges = [user('Oi'), model('Olá!'), user('Quanto custa\\?'), model('R$ 10')]
  expect(bodies()).toEqual([
    { ...answering, contents: exchanges.slice(0, 1), systemInstruction: told(/^Você atende na Padaria Sol\.\n\nIMP/) },
    { ...answering, contents: exchanges.slice(0, 3), systemInstruction: told(/^IMPORTANTE.*diga que não sabe\.$/) },
    { ...answering, contents: [...exchanges, user('E a entrega\\?')], systemInstruction: told(/^IMPORTANTE/) },
    { ...answering, contents: [user('Oi')], systemInstruction: told(/^IMPORTANTE/) },
  ])
})

test('a conversation keeps its newest twenty exchanges and begins anew after fifty', async () => {
  const { gemini, bodies } = await geminiWith({ answers: ['Certo.'] })
  for (let count = 1; count <= 51; count++) await gemini.reply(says(`pergunta ${count}`))
  const lengths = bodies().map(({ contents }) => contents.length)
  expect([lengths[19], lengths[20], lengths[49], lengths[50]]).toEqual([39, 41, 41, 1])
  expect(bodies()[49]!.contents[0]).toEqual(user('pergunta 30'))
})

test('a conversation is forgotten after half an hour of silence', async () => {
  const { gemini, passes, bodies } = await geminiWith()
  for (const silence of ['0s', '25m', '25m', '45m']) {
    await passes(silence)
    await gemini.reply(says('Oi'))
  }
  expect(bodies().map(({ contents }) => contents.length)).toEqual([1, 3, 5, 1])
})

test('the sessions tell how many there are, and which is the oldest', async () => {
  const { gemini, passes } = await geminiWith()
  const { getSessionStats, initializeNewAIChatSessionGemini } = await import('./sessions.ts')
  await gemini.reply(says('Oi'))
  await passes('15m')
  initializeNewAIChatSessionGemini('default', 'outro@s.whatsapp.net')
  expect(getSessionStats()).toEqual({
    totalSessions: 2,
    sessionsByInstance: { default: 2 },
    oldestSession: `${ana.chatId}-default`,
    newestSession: 'outro@s.whatsapp.net-default',
  })
})

test('without a key nothing is asked; a new one counts from the next request on, and so does a new model', async () => {
  const { gemini, bodies, models, saveSettings } = await geminiWith({ settings: { GEMINI_KEY: ' ' } })
  await expect(gemini.reply(says('Oi'))).rejects.toMatchObject({ trouble: 'noKey' })
  expect(bodies()).toEqual([])
  await saveSettings({ GEMINI_KEY: 'typo' })
  await expect(gemini.reply(says('Oi'))).rejects.toMatchObject({ trouble: 'refusedKey' })
  await saveSettings({ GEMINI_KEY: 'key' })
  expect(await gemini.reply(says('Oi'))).toBe('Olá! Como posso ajudar?')
  await saveSettings({ GEMINI_MODEL: 'gemini-3.6-flash' })
  await gemini.reply(says('Tem bolo?'))
  expect(models().slice(-2)).toEqual(['gemini-3.8-flash', 'gemini-3.6-flash'])
})

test.each([
  ['gemini-2.5-flash', 'gemini-3.5-flash-lite', 'MINIMAL'],
  ['gemini-2.5-flash-lite', 'gemini-3.5-flash-lite', 'MINIMAL'],
  ['gemini-2.5-pro', 'gemini-3.8-flash', 'LOW'],
])('the successor answers for %s, is asked first from then on, and thinks as little as it can', async (...names) => {
  const [GEMINI_MODEL, successor, level] = names
  const { gemini, bodies, models } = await geminiWith({ settings: { GEMINI_MODEL } })
  await gemini.reply(says('Oi'))
  await gemini.reply(says('Quanto custa?'))
  expect(models()).toEqual([GEMINI_MODEL, successor, successor])
  const levels = bodies().map(({ generationConfig }) => generationConfig.thinkingConfig)
  expect(levels).toEqual([undefined, { thinkingLevel: level }, { thinkingLevel: level }])
})

test('a conversation that has become too long begins anew with the customer’s message', async () => {
  const { gemini, bodies } = await geminiWith({ answers: ['Certo.'] })
  const long = 'bolo '.repeat(600_000)
  for (const words of [long, long, 'Oi']) expect(await gemini.reply(says(words))).toBe('Certo.')
  expect(bodies().map(({ contents }) => contents.length)).toEqual([1, 3, 1, 3])
})

test('a message that the model declines is asked once, and a long answer ends with a whole sentence', async () => {
  const sentence = 'Temos pão, bolo e café. '
  const { gemini, bodies } = await geminiWith({ answers: [{ declines: true }, sentence.repeat(400)] })
  await expect(gemini.reply(says('Oi'))).rejects.toThrow('não quis')
  expect(await gemini.reply(says('O que vocês têm?'))).toMatch(/^( ?Temos pão, bolo e café\.){290,}$/)
  expect(bodies()).toHaveLength(2)
})

test.each([
  ['UNEXPECTED_TOOL_CALL', { trouble: 'outage' }],
  ['SAFETY', { name: 'Declined' }],
])('an answer without words for the reason %s means: %j', async (finishReason, failure) => {
  const { gemini } = await geminiWith({ answers: [{ body: { candidates: [{ content: {}, finishReason }] } }] })
  await expect(gemini.reply(says('Oi'))).rejects.toMatchObject(failure)
})

test('an answer that is held back in the middle ends with its last whole sentence', async () => {
  const content = { parts: [{ text: 'Temos bolo. A receita leva' }] }
  const { gemini } = await geminiWith({
    answers: [{ body: { candidates: [{ content, finishReason: 'RECITATION' }] } }],
  })
  expect(await gemini.reply(says('Oi'))).toBe('Temos bolo.')
})

test('a question outside the chats has instructions of its own and leaves no conversation behind', async () => {
  const { gemini, bodies } = await geminiWith({ answers: ['-1,0'] })
  await gemini.reply(says('Oi'))
  expect(await gemini.ask({ instanceId: 'default', instructions: 'Classifique.', text: 'Oi' })).toBe('-1,0')
  expect(bodies()[1]).toMatchObject({
    systemInstruction: { parts: [{ text: 'Classifique.' }] },
    contents: [{ role: 'user', parts: [{ text: 'Oi' }] }],
  })
  await gemini.reply(says('Oi'))
  expect(bodies()[2]!.contents).toHaveLength(3)
})

test('a recording is written down and a picture described, both outside every conversation', async () => {
  const { gemini, bodies } = await geminiWith({
    answers: [
      { kind: 'picture', answer: 'Um bolo.' },
      { kind: 'transcription', answer: 'Quanto custa?' },
    ],
  })
  await gemini.reply(says('Oi'))
  const [picture, note] = [paint('bolo'), voiceNote('Quanto custa?')]
  expect(await gemini.describeImage({ content: picture, instanceId: 'default' })).toBe('Um bolo.')
  expect(await gemini.transcribe({ bufferAudio: note, instanceId: 'default' })).toBe('Quanto custa?')
  const inline = (mimeType: string, file: Buffer) => ({ inlineData: { mimeType, data: file.toString('base64') } })
  expect(bodies().slice(1)).toMatchObject([
    {
      systemInstruction: { parts: [{ text: expect.stringMatching(/^Diga o que há nesta imagem.*: pt_br$/) }] },
      contents: [{ parts: [inline('image/png', picture)] }],
    },
    { contents: [{ parts: [inline('audio/ogg', note), { text: expect.stringMatching(/^Transcreva.*: pt_br$/) }] }] },
  ])
})

describe('an answer by voice', () => {
  const speech = { text: 'Custa dez reais.', messageId: '../../3EB0', instanceId: 'default' }
  const spoken = (voiceName: string) => ({
    contents: [{ role: 'user', parts: [{ text: 'Custa dez reais.' }] }],
    generationConfig: {
      responseModalities: ['AUDIO'],
      speechConfig: { voiceConfig: { prebuiltVoiceConfig: { voiceName } }, languageCode: 'pt-BR' },
    },
  })

  test('is a file that every player knows, named by the message', async () => {
    const { gemini, home, bodies, models } = await geminiWith({ settings: { GEMINI_VOICE: 'Puck' } })
    const path = await gemini.speak(speech)
    expect(dirname(path)).toBe(join(home, 'pexa-gpt-auth'))
    expect(path).toMatch(/3EB0\.mp3$/)
    // A second header would be heard as a click, and what follows the samples as noise.
    expect((await readFile(path)).equals(speechAsWav('Custa dez reais.'))).toBe(true)
    expect([bodies(), models()]).toEqual([[spoken('Puck')], ['gemini-3.8-flash-tts']])
  })

  test.each([
    ['Astra', ['Kore']],
    ['Vega', ['Vega', 'Kore']],
  ])('comes in the usual voice where there is none of the name %s', async (GEMINI_VOICE, asked) => {
    const settings = { GEMINI_VOICE: GEMINI_VOICE as 'Astra', GEMINI_MODEL: 'gemini-3.5-flash-lite' }
    const { gemini, bodies, models } = await geminiWith({ settings })
    await gemini.speak(speech)
    expect(bodies()).toEqual(asked.map(spoken))
    expect(new Set(models())).toEqual(new Set(['gemini-3.8-flash-lite-tts']))
  })

  test('is pronounced as the shop’s customers speak', async () => {
    const { gemini, bodies } = await geminiWith({ settings: { LANG: 'es' } })
    await gemini.speak({ ...speech, text: 'Cuesta diez pesos.' })
    expect(bodies()[0]!.generationConfig).toMatchObject({ speechConfig: { languageCode: 'es' } })
  })

  test('is asked for again when it comes without a sound', async () => {
    const { gemini, bodies } = await geminiWith({ answers: [{ kind: 'speech', answer: '' }, { kind: 'speech' }] })
    expect(await gemini.speak(speech)).toBeTruthy()
    expect(bodies()).toHaveLength(2)
  })

  test('that fails is the caller’s to make up for', async () => {
    const { gemini, bodies } = await geminiWith({ answers: [{ status: 402 }] })
    await expect(gemini.speak(speech)).rejects.toMatchObject({ status: 402 })
    await expect(gemini.speak({ ...speech, text: ' ' })).rejects.toThrow('vazio')
    expect(bodies()).toHaveLength(1)
  })
})

describe('a picture that a customer orders', () => {
  const order = { prompt: 'Um gato na Praia', instanceId: 'default' }

  test('is drawn after the very words', async () => {
    const { gemini, bodies, models } = await geminiWith()
    expect(await gemini.drawImage(order)).toEqual(paint('Um gato na Praia'))
    expect(bodies()).toEqual([
      { contents: [{ role: 'user', parts: [{ text: 'Um gato na Praia' }] }], generationConfig: {} },
    ])
    expect(models()).toEqual(['gemini-3.1-flash-image'])
  })

  test('is missing where the service sends none', async () => {
    const { gemini } = await geminiWith({ answers: [{ kind: 'drawing', answer: '' }] })
    await expect(gemini.drawImage(order)).rejects.toThrow('Nenhuma imagem')
  })
})

test('a model that thinks for longer than it may write answers all the same', async () => {
  const { gemini, bodies } = await geminiWith({ answers: ['Custa dez reais.'] })
  const { leastThinking } = await import('../../../../shared/models.ts')
  delete leastThinking['gemini-3.8-flash']
  expect(await gemini.reply(says('Quanto custa?'))).toBe('Custa dez reais.')
  expect(bodies()).toHaveLength(2)
})
