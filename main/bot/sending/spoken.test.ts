import { expect, test } from 'vitest'
import { isSpoken } from './spoken.ts'

const voiceNote = { isVoiceNote: true }
const text = {}

test.each([
  // voice, only to voice, messages → spoken
  ['desabilitada', 'desabilitada', [voiceNote], false],
  ['desabilitada', 'habilitada', [voiceNote], false],
  ['habilitada', 'desabilitada', [text], true],
  ['habilitada', 'desabilitada', [text, text], true],
  ['habilitada', 'habilitada', [text, text], false],
  ['habilitada', 'habilitada', [voiceNote], true],
  ['habilitada', 'habilitada', [text, voiceNote, text], true],
] as const)('voice %s, only to voice %s: %j is answered by voice: %s', (voice, onlyToVoice, messages, isByVoice) => {
  const wishes = { RESPONDER_AUDIO_POR_VOZ: voice, RESPONDER_APENAS_AUDIO_COM_AUDIO: onlyToVoice }
  expect(isSpoken([...messages], wishes)).toBe(isByVoice)
})
