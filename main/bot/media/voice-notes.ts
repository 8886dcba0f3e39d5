import { engineNamed, patiently } from '../llm/index.ts'
import { download } from './download.ts'
import type { MessageTypeResult, Received } from './received.ts'

/** The words of a voice note. */
export async function readVoiceNote({ msg, aiSelected, instanceId }: Received): Promise<MessageTypeResult> {
  const transcribe = engineNamed(aiSelected)?.transcribe
  if (!transcribe) throw new Error(`O modelo de IA '${aiSelected}' não ouve mensagens de voz`)
  const recording = { bufferAudio: await download(msg), instanceId }
  return { category: 'audio', textContent: await patiently(() => transcribe(recording)) }
}
