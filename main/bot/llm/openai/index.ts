import type { Engine } from '../engine.ts'
import { ask, clearActiveChatsOpenAI, generateTextResponse, mainOpenAI, rememberExchange } from './chat.ts'
import { processPdfWithOpenAI, transcriptionImageOpenAI, transcriptionImageOpenAITREINAMENTOIA } from './files.ts'
import { convertAndTranscriptionAudioOpenAI, generateAudioResponse } from './voice.ts'

export const openai = {
  name: 'GPT',
  reply: mainOpenAI,
  replyToVoice: generateTextResponse,
  clearSessions: clearActiveChatsOpenAI,
  speak: generateAudioResponse,
  transcribe: convertAndTranscriptionAudioOpenAI,
  image: { read: transcriptionImageOpenAI, gives: 'description' },
  describeImage: transcriptionImageOpenAITREINAMENTOIA,
  readPdf: processPdfWithOpenAI,
  rememberExchange,
  ask,
} satisfies Engine
