import { engineNamed } from '../llm/index.ts'
import type { MessageTypeResult } from '../turn.ts'
import { download } from './download.ts'
import type { Received } from './received.ts'

/** The words of a voice note; none where the chat's engine does not hear. */
export async function readVoiceNote({ msg, aiSelected, instanceId }: Received): Promise<MessageTypeResult> {
  const transcribe = engineNamed(aiSelected)?.transcribe
  const words =
    transcribe && (await transcribe({ bufferAudio: await download(msg), messageId: msg.key.id, instanceId }))
  console.log('🎤 Mensagem de voz:', words)
  return { category: 'audio', textContent: words ?? '' }
}
