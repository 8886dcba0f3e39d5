import type { Engine } from '../engine.ts'
import { ask, clearActiveChatsOpenAI, generateTextResponse, mainOpenAI, rememberExchange } from './chat.ts'
import { transcriptionImageOpenAITREINAMENTOIA } from './files.ts'
import { convertAndTranscriptionAudioOpenAI, generateAudioResponse } from './voice.ts'

export const openai = {
  name: 'GPT',
  reply: mainOpenAI,
  replyToVoice: generateTextResponse,
  clearSessions: clearActiveChatsOpenAI,
  speak: generateAudioResponse,
  transcribe: convertAndTranscriptionAudioOpenAI,
  reads: { picture: 20 * 2 ** 20, pdf: 50 * 2 ** 20 },
  describeImage: transcriptionImageOpenAITREINAMENTOIA,
  rememberExchange,
  ask,
} satisfies Engine
