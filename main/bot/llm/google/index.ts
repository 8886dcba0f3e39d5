import type { Engine } from '../engine.ts'
import { ask, mainGoogle, rememberExchange } from './chat.ts'
import {
  convertAndTranscriptionAudioGemini,
  describeImageGemini,
  processImageMessageGemini,
  processPdfMessageGemini,
  processVideoMessageGemini,
} from './files.ts'
import { generateImageGemini } from './pictures.ts'
import { clearActiveChatsGemini, initializeNewAIChatSessionGemini } from './sessions.ts'
import { generateAudioResponse } from './speech.ts'

export const gemini = {
  name: 'GEMINI',
  reply: mainGoogle,
  replyToVoice: mainGoogle,
  openSession: initializeNewAIChatSessionGemini,
  clearSessions: clearActiveChatsGemini,
  speak: generateAudioResponse,
  transcribe: convertAndTranscriptionAudioGemini,
  image: { read: processImageMessageGemini, gives: 'answer' },
  describeImage: describeImageGemini,
  readPdf: processPdfMessageGemini,
  readVideo: processVideoMessageGemini,
  rememberExchange,
  drawImage: generateImageGemini,
  ask,
} satisfies Engine
