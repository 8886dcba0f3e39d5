import type { Engine } from '../engine.ts'
import { ask, clearActiveChatsOpenAI, generateTextResponse, mainOpenAI } from './chat.ts'
import { transcriptionImageOpenAITREINAMENTOIA } from './files.ts'
import { convertAndTranscriptionAudioOpenAI, generateAudioResponse } from './voice.ts'

export const openai = {
  name: 'GPT',
  reply: mainOpenAI,
  replyToVoice: generateTextResponse,
  clearSessions: clearActiveChatsOpenAI,
  ask,
  reads: { picture: 20 * 2 ** 20, pdf: 50 * 2 ** 20 },
  describeImage: transcriptionImageOpenAITREINAMENTOIA,
  transcribe: convertAndTranscriptionAudioOpenAI,
  speak: generateAudioResponse,
} satisfies Engine
