import { expect, test } from 'vitest'
import type { BufferedMessage } from '../turn.ts'
import { isSpoken } from './spoken.ts'

const voiceNote: BufferedMessage = { category: 'audio', textContent: 'Quanto custa?' }
const picture: BufferedMessage = { category: 'image', textContent: 'Um bolo de cenoura' }

test.each([
  // voice, only to voice, messages → spoken
  ['desabilitada', 'desabilitada', [voiceNote], false],
  ['desabilitada', 'habilitada', [voiceNote], false],
  ['habilitada', 'desabilitada', ['Oi'], true],
  ['habilitada', 'desabilitada', [picture], true],
  ['habilitada', 'habilitada', ['Oi', picture], false],
  ['habilitada', 'habilitada', [voiceNote], true],
  ['habilitada', 'habilitada', ['Oi', voiceNote, 'quero cancelar'], true],
] as const)('voice %s, only to voice %s: %j is answered by voice: %s', (voice, onlyToVoice, messages, isByVoice) => {
  const wishes = { RESPONDER_AUDIO_POR_VOZ: voice, RESPONDER_APENAS_AUDIO_COM_AUDIO: onlyToVoice }
  expect(isSpoken([...messages], wishes)).toBe(isByVoice)
})
