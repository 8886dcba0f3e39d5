import type { Engine } from '../engine.ts'
import { ask, mainGoogle } from './chat.ts'
import { convertAndTranscriptionAudioGemini, describeImageGemini } from './files.ts'
import { generateImageGemini } from './pictures.ts'
import { clearActiveChatsGemini } from './sessions.ts'
import { generateAudioResponse } from './speech.ts'

const MOST_BYTES = 20 * 2 ** 20

export const gemini = {
  name: 'GEMINI',
  reply: mainGoogle,
  replyToVoice: mainGoogle,
  clearSessions: clearActiveChatsGemini,
  ask,
  reads: { picture: MOST_BYTES, pdf: MOST_BYTES, video: MOST_BYTES },
  describeImage: describeImageGemini,
  drawImage: generateImageGemini,
  transcribe: convertAndTranscriptionAudioGemini,
  speak: generateAudioResponse,
} satisfies Engine
