import type { InstanceSettings } from '../../../shared/settings.ts'
import type { BufferedMessage } from '../turn.ts'

type VoiceSettings = Pick<InstanceSettings, 'RESPONDER_AUDIO_POR_VOZ' | 'RESPONDER_APENAS_AUDIO_COM_AUDIO'>

const isVoiceNote = (message: BufferedMessage) => typeof message === 'object' && message.category === 'audio'

/** Whether the owner wants the answer to these messages spoken: to all, or where one of them is a voice note. */
export function isSpoken(messages: BufferedMessage[], wishes: VoiceSettings): boolean {
  if (wishes.RESPONDER_AUDIO_POR_VOZ !== 'habilitada') return false
  return wishes.RESPONDER_APENAS_AUDIO_COM_AUDIO === 'desabilitada' || messages.some(isVoiceNote)
}
