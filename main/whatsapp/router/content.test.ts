import { expect, test } from 'vitest'
import { contentForTurn } from './content.ts'

const voiceNote = { category: 'audio', textContent: 'Quanto custa?' } as const
const picture = { category: 'image', textContent: 'Um bolo de cenoura' } as const
const speaker = { speak: async () => 'answer.mp3' }
const byVoiceOnly = { OPENAI_KEY: 'key', RESPONDER_APENAS_AUDIO_COM_AUDIO: 'habilitada' } as const

test.each([
  ['a voice note for an engine that speaks', voiceNote, speaker, {}, voiceNote],
  ['a voice note for an engine that borrows a voice', voiceNote, {}, byVoiceOnly, voiceNote],
  [
    'a voice note for an engine that cannot borrow one',
    voiceNote,
    {},
    { ...byVoiceOnly, OPENAI_KEY: '' },
    'Quanto custa?',
  ],
  [
    'a voice note where older settings hold an empty assistant',
    voiceNote,
    {},
    { ...byVoiceOnly, OPENAI_ASSISTANT: '' },
    'Quanto custa?',
  ],
  ['a voice note where the owner has not asked for that', voiceNote, {}, { OPENAI_KEY: 'key' }, 'Quanto custa?'],
  ['what a picture shows', picture, speaker, {}, 'Um bolo de cenoura'],
])('%s', (_, result, engine, wishes, waiting) => {
  const standard = { OPENAI_KEY: '', RESPONDER_APENAS_AUDIO_COM_AUDIO: 'desabilitada' } as const
  expect(contentForTurn(result, engine, { ...standard, ...wishes })).toEqual(waiting)
})
