import { expect, test } from 'vitest'
import type { WorldOptions } from '../../../../simulator/index.ts'
import { paint, type ScriptedAnswer, voiceNote } from '../../../../simulator/services/index.ts'
import { createWorld } from '../../../../simulator/testing.ts'
import { apologies } from '../apologies.ts'
import { type GrokChatSession, remember } from './conversations.ts'

const ana = { chatId: '5511988887777@s.whatsapp.net', instanceId: 'default' }
const says = (currentMessage: string) => ({ ...ana, currentMessage })
const picture = paint('bolo')

async function grokWith({ settings, ...options }: WorldOptions = {}) {
  const standard = { GROK_API_KEY: 'key-of-the-shop', GROK_MODEL: 'grok-4.7', GROK_TOKENS: '250', LANG: 'en' }
  const world = await createWorld({ paired: false, settings: { ...standard, ...settings }, ...options })
  const { grok, ...voice } = await import('./index.ts')
  const { logsArray } = await import('../../../state.ts')
  return {
    ...world,
    grok,
    voice,
    log: () => logsArray.join('\n'),
    bodies: () => world.models.requests.map(({ body }) => body as { model: string; messages: unknown[] }),
  }
}

const instructions = {
  role: 'system',
  content: expect.stringMatching(/^\n {2}Você atende na Padaria Sol\..*250.*\n {2}$/s),
}
const user = (words: string) => ({
  role: 'user',
  content: expect.stringMatching(`^Mensagem recebida em 04/01/2027, 10:00:\\d\\d: ${words}$`),
})
const assistant = (content: string) => ({ role: 'assistant', content })

test('a chat goes on where it was, in writing, by voice and with pictures, until its instance is reset', async () => {
  const { grok, saveSettings, bodies } = await grokWith({
    settings: { GROK_PROMPT: 'Você atende na Padaria Sol.' },
    answers: [' Olá!\n', 'É de fubá.', 'R$ 10', 'Oi!'],
  })
  expect(await grok.reply(says('Oi'))).toBe(' Olá!\n')
  await saveSettings({ GROK_PROMPT: 'Você atende na Padaria Lua.' })
  expect(await grok.image!.read({ ...ana, content: picture, caption: 'Que bolo é este?' })).toBe('É de fubá.')
  await grok.replyToVoice!(says('Quanto custa'))
  await grok.clearSessions!('default')
  await grok.reply({ ...says('Oi'), chatName: 'Ana' })

  const url = `data:image/jpeg;base64,${picture.toString('base64')}`
  const greeted = [instructions, user('Oi'), assistant(' Olá!\n')]
  const seen = [...greeted, { role: 'user', content: '[O cliente enviou uma imagem]' }, assistant('É de fubá.')]
  expect(bodies()).toEqual([
    { model: 'grok-4.7', messages: [instructions, user('Oi')], temperature: 0.7 },
    {
      model: 'grok-4.3',
      messages: [
        ...greeted,
        {
          role: 'user',
          content: [
            { type: 'image_url', image_url: { url, detail: 'high' } },
            { type: 'text', text: expect.stringMatching(/^# .* en$/s) },
          ],
        },
      ],
      max_tokens: 250,
    },
    { model: 'grok-4.7', messages: [...seen, user('Quanto custa')], temperature: 0.7 },
    {
      model: 'grok-4.7',
      messages: [
        { role: 'system', content: expect.stringContaining('Padaria Lua') },
        { role: 'user', content: expect.stringMatching(/^Nome do contato: Ana\n.*: Oi$/) },
      ],
      temperature: 0.7,
    },
  ])
})

test('what fails or stays without words is not remembered, and the log says why without the key', async () => {
  const { grok, bodies, log } = await grokWith({ answers: [{ status: 402 }, { answer: '' }, { answer: 'Olá!' }] })
  await expect(grok.reply(says('Oi'))).rejects.toThrow(/^Não foi possível.* Grok$/)
  expect(await grok.reply(says('Oi?'))).toBe('')
  expect(await grok.reply(says('Alguém aí?'))).toBe('Olá!')
  expect(bodies().map(({ messages }) => messages.length)).toEqual([2, 2, 2])
  expect(log()).toMatch(/credits.*"status": 429/s)
  expect(log()).not.toContain('key-of-the-shop')
})

type GrokVoice = Omit<typeof import('./index.ts'), 'grok'>

const recording = voiceNote('Quanto custa?')
const spoken = expect.stringMatching(/: "Quanto custa\?"\. .* en\.$/)
const voiceNotes = {
  reply: {
    ask: ({ generateGrokResponse }: GrokVoice) => generateGrokResponse(says('Quanto custa?')),
    request: { model: 'grok-4.7', temperature: 0.7, max_tokens: 250 },
    content: spoken,
    remembered: spoken,
  },
  transcription: {
    ask: ({ convertAndTranscriptionAudioGrok }: GrokVoice) =>
      convertAndTranscriptionAudioGrok({ ...ana, bufferAudio: recording, messageId: 'A1' }),
    request: { model: 'grok-4.3', max_tokens: 250 },
    content: [
      { type: 'file', file: { value: recording.toString('base64'), mimeType: 'audio/wav' } },
      { type: 'text', text: expect.stringMatching(/transcreva.*: en$/) },
    ],
    remembered: '[Transcrição do áudio que o cliente enviou]',
  },
}

test.each<[keyof typeof voiceNotes, ScriptedAnswer, string]>([
  ['reply', { answer: ' R$ 10\n' }, 'R$ 10'],
  ['reply', { status: 402 }, apologies.failedReply],
  ['reply', { answer: ' ' }, apologies.failedReply],
  ['transcription', { answer: ' Quanto custa?\n' }, ' Quanto custa?\n'],
  ['transcription', { status: 402 }, 'Error: Audio transcription with Grok failed'],
  ['transcription', { answer: ' ' }, ' '],
])('the %s of a voice note: %j gives %j, and only words are remembered', async (kind, scripted, result) => {
  const { grok, voice, bodies } = await grokWith({
    answers: [
      { kind, ...scripted },
      { kind: 'reply', answer: 'Oi!' },
    ],
  })
  const { ask, request, content, remembered } = voiceNotes[kind]
  expect(await ask(voice).catch(String)).toBe(result)
  await grok.reply(says('Oi'))

  const { answer = '' } = scripted
  const exchange = answer.trim() ? [{ role: 'user', content: remembered }, assistant(answer)] : []
  const [opening] = bodies()[0]!.messages
  expect(bodies()).toEqual([
    { ...request, messages: [opening, { role: 'user', content }] },
    expect.objectContaining({ messages: [opening, ...exchange, user('Oi')] }),
  ])
})

test('a voice note is heard by OpenAI where its key and an assistant are set', async () => {
  const { voice, models } = await grokWith({ settings: { OPENAI_KEY: 'key', OPENAI_ASSISTANT: 'asst' } })
  expect(await voiceNotes.transcription.ask(voice)).toBe('Quanto custa?')
  expect(models.requests.map(({ service }) => service)).toEqual(['openai'])
})

test('a picture for training is described outside every conversation, with the usual length where none is set', async () => {
  const { grok, bodies } = await grokWith({ settings: { GROK_TOKENS: '' } })
  await grok.reply(says('Oi'))
  expect(await grok.describeImage!({ content: picture, instanceId: 'default' })).toBeTruthy()
  expect(bodies()[1]).toMatchObject({ model: 'grok-4.3', messages: [{ role: 'user' }], max_tokens: 1000 })
})

test('a retired model is replaced by its successor', async () => {
  const { grok, bodies } = await grokWith({ settings: { GROK_MODEL: 'grok-2-latest' } })
  expect(await grok.reply(says('Oi'))).toBeTruthy()
  await grok.reply(says('Quanto custa?'))
  expect(bodies().map(({ model }) => model)).toEqual(['grok-2-latest', 'grok-4.3', 'grok-4.3'])
})

test('a long conversation forgets its oldest exchanges, never its instructions', () => {
  const conversation: GrokChatSession = [{ role: 'system', content: 'Você atende na Padaria Sol.' }]
  for (let count = 1; count <= 150; count++) remember(conversation, `pergunta ${count}`, `resposta ${count}`)
  expect(conversation).toHaveLength(201)
  expect(conversation.slice(0, 2)).toEqual([
    { role: 'system', content: 'Você atende na Padaria Sol.' },
    { role: 'user', content: 'pergunta 51' },
  ])
})
