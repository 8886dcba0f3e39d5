import { expect, test } from 'vitest'
import { voiceNoteRule } from './voice-notes.ts'

const nobody = undefined

test.each([
  // engine in the settings, OpenAI's key and assistant, voice only to voice, voice at all, engine at arrival → by whom, as what
  ['GROK', 'key', undefined, 'desabilitada', 'habilitada', 'GROK', 'GROK', 'text'],
  ['GROK', 'key', undefined, 'habilitada', 'habilitada', 'GROK', 'GROK', 'audio'],
  ['GROK', 'key', undefined, 'habilitada', 'desabilitada', 'GROK', 'GROK', 'text'],
  ['GROK', 'key', 'asst', 'desabilitada', 'habilitada', 'GROK', 'GROK', 'text'],
  ['GROK', 'key', 'asst', 'habilitada', 'desabilitada', 'GROK', 'GROK', 'audio'],
  ['GROK', 'key', '', 'desabilitada', 'desabilitada', 'GROK', 'GROK', 'text'],
  ['GROK', 'key', '', 'desabilitada', 'habilitada', 'GROK', 'GROK', 'audio'],
  ['GROK', '', undefined, 'desabilitada', 'habilitada', 'GROK', nobody, 'audio'],
  ['GROK', '', '', 'habilitada', 'desabilitada', 'GROK', nobody, 'audio'],
  ['GROK', '', 'asst', 'habilitada', 'desabilitada', 'GROK', 'GROK', 'text'],
  ['GROK', 'key', undefined, 'desabilitada', 'habilitada', 'GEMINI', 'GROK', 'text'],
  ['GEMINI', '', undefined, 'desabilitada', 'habilitada', 'GROK', 'GROK', 'audio'],
  ['GPT', '', undefined, 'desabilitada', 'habilitada', 'GPT', 'GPT', 'audio'],
  ['GEMINI', '', undefined, 'habilitada', 'desabilitada', 'GEMINI', 'GEMINI', 'text'],
  ['Ondrix', 'key', undefined, 'desabilitada', 'desabilitada', 'Ondrix', 'Ondrix', 'text'],
] as const)('%s with the OpenAI key "%s" and assistant "%s", %s, %s, arrived under %s', (...row) => {
  const [AI_SELECTED, OPENAI_KEY, assistant, RESPONDER_APENAS_AUDIO_COM_AUDIO, RESPONDER_AUDIO_POR_VOZ] = row
  const [, , , , , aiSelected, listener, category] = row
  const settings = { AI_SELECTED, OPENAI_KEY, RESPONDER_APENAS_AUDIO_COM_AUDIO, RESPONDER_AUDIO_POR_VOZ }
  const rule = voiceNoteRule({ ...settings, OPENAI_ASSISTANT: assistant }, aiSelected)
  expect(rule).toEqual({ listener, category })
})
