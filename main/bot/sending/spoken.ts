import type { InstanceSettings } from '../../../shared/settings.ts'
import type { Heard } from '../chat/index.ts'

type VoiceSettings = Pick<InstanceSettings, 'RESPONDER_AUDIO_POR_VOZ' | 'RESPONDER_APENAS_AUDIO_COM_AUDIO'>

/** Whether the owner wants the answer to these messages spoken: to all, or where one of them is a voice note. */
export function isSpoken(messages: Pick<Heard, 'isVoiceNote'>[], wishes: VoiceSettings): boolean {
  if (wishes.RESPONDER_AUDIO_POR_VOZ !== 'habilitada') return false
  return wishes.RESPONDER_APENAS_AUDIO_COM_AUDIO === 'desabilitada' || messages.some(({ isVoiceNote }) => isVoiceNote)
}
