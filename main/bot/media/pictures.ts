import { engineNamed, patiently } from '../llm/index.ts'
import { captionOf, fileOf, type MessageTypeResult, type Received } from './received.ts'
import { videosOnlyWithGemini } from './texts.ts'

/** A picture is answered at once, or described for the chat's own turn: that is up to the engine. */
export async function generateImageResponse(received: Received): Promise<MessageTypeResult> {
  const reader = engineNamed(received.aiSelected)?.image
  if (!reader) throw new Error(`O modelo de IA '${received.aiSelected}' não está configurado para ler imagens`)
  const picture = await fileOf(received)
  const text = await patiently(() => reader.read(picture))
  if (reader.gives === 'answer') return { category: 'image', textContent: '', responseAI: text }
  return { category: 'image', textContent: text }
}

export async function processVideoMessage(received: Received): Promise<MessageTypeResult> {
  const readVideo = engineNamed(received.aiSelected)?.readVideo
  if (!readVideo) {
    const textContent = `${videosOnlyWithGemini}\n${captionOf(received.msg)}`.trim()
    return { category: 'text', textContent }
  }
  const video = await fileOf(received)
  return { category: 'video', textContent: '', responseAI: await patiently(() => readVideo(video)) }
}
