import { type Engine, engineNamed, videoTooLarge } from '../llm/index.ts'
import type { MessageTypeResult } from '../turn.ts'
import { FileTooLarge } from './download.ts'
import { captionOf, fileOf, type Received } from './received.ts'
import { videosOnlyWithGemini } from './texts.ts'

/** A picture is answered at once, or described for the chat's own turn: that is up to the engine. */
export async function generateImageResponse(received: Received): Promise<MessageTypeResult> {
  const reader = engineNamed(received.aiSelected)?.image
  if (!reader) throw new Error(`O modelo de IA '${received.aiSelected}' não está configurado para ler imagens`)
  const text = (await reader.read(await fileOf(received))) ?? ''
  if (reader.gives === 'answer') return { category: 'image', textContent: '', responseAI: text }
  return { category: 'image', textContent: text }
}

export async function processVideoMessage(received: Received): Promise<MessageTypeResult> {
  const readVideo = engineNamed(received.aiSelected)?.readVideo
  if (!readVideo) {
    const textContent = `${videosOnlyWithGemini}\n${captionOf(received.msg)}`.trim()
    return { category: 'text', textContent }
  }
  const answer = await answerVideo(received, readVideo)
  return { category: 'video', textContent: '', responseAI: answer }
}

async function answerVideo(received: Received, readVideo: NonNullable<Engine['readVideo']>): Promise<string> {
  try {
    return (await readVideo(await fileOf(received))) ?? ''
  } catch (error) {
    if (error instanceof FileTooLarge) return videoTooLarge
    throw error
  }
}
