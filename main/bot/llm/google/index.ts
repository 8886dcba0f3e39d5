import type { Engine } from '../engine.ts'
import { ask, mainGoogle, rememberExchange } from './chat.ts'
import { convertAndTranscriptionAudioGemini, describeImageGemini } from './files.ts'
import { generateImageGemini } from './pictures.ts'
import { clearActiveChatsGemini, initializeNewAIChatSessionGemini } from './sessions.ts'
import { generateAudioResponse } from './speech.ts'

const MOST_BYTES = 20 * 2 ** 20

export const gemini = {
  name: 'GEMINI',
  reply: mainGoogle,
  replyToVoice: mainGoogle,
  openSession: initializeNewAIChatSessionGemini,
  clearSessions: clearActiveChatsGemini,
  speak: generateAudioResponse,
  transcribe: convertAndTranscriptionAudioGemini,
  reads: { picture: MOST_BYTES, pdf: MOST_BYTES, video: MOST_BYTES },
  describeImage: describeImageGemini,
  rememberExchange,
  drawImage: generateImageGemini,
  ask,
} satisfies Engine
