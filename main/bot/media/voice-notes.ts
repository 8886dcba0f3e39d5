import type { AiEngine, InstanceSettings } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import type { Engine } from '../llm/index.ts'
import { completeEngine, engineNamed } from '../llm/index.ts'
import type { MessageTypeResult } from '../turn.ts'
import { download } from './download.ts'
import type { Received } from './received.ts'
import { nobodyHears } from './texts.ts'

export async function readVoiceNote({ msg, aiSelected, instanceId }: Received): Promise<MessageTypeResult> {
  const bufferAudio = await download(msg)
  const instance = settings.get(instanceId)!
  const { category, listener } = voiceNoteRule(instance, aiSelected)
  if (!listener) {
    // The model answers the notice in its own words, but for records that say outright that there is no assistant.
    const isSentAsItIs = instance.OPENAI_KEY === '' && instance.OPENAI_ASSISTANT === ''
    return { category, textContent: nobodyHears, responseAI: isSentAsItIs ? nobodyHears : null }
  }
  const transcriptionText = await transcriberOf(listener)?.({ bufferAudio, messageId: msg.key.id, instanceId })
  console.log({ transcriptionText })
  return { category, textContent: transcriptionText ?? '' }
}

/** Who turns recordings into words for an engine. */
export function transcriberOf(name: AiEngine): Engine['transcribe'] {
  const engine = engineNamed(name)
  return engine?.borrowsEars ? completeEngine(name).transcribe : engine?.transcribe
}

interface VoiceNoteRule {
  /** The engine that has the voice note heard; none where the owner has set up nobody for it. */
  listener?: AiEngine
  /** Only what stays "audio" is answered by voice. */
  category: 'audio' | 'text'
}

type VoiceSettings = Pick<
  InstanceSettings,
  'AI_SELECTED' | 'OPENAI_KEY' | 'OPENAI_ASSISTANT' | 'RESPONDER_AUDIO_POR_VOZ' | 'RESPONDER_APENAS_AUDIO_COM_AUDIO'
>

/** `aiSelected` is the engine when the voice note arrived; the settings may name another one by now. */
export function voiceNoteRule(instance: VoiceSettings, aiSelected: AiEngine): VoiceNoteRule {
  const { AI_SELECTED, OPENAI_KEY, OPENAI_ASSISTANT, RESPONDER_APENAS_AUDIO_COM_AUDIO: onlyToVoice } = instance
  if (engineNamed(AI_SELECTED)?.borrowsEars) {
    // An assistant that no record names is as good as one here, though not below.
    const mayHear = OPENAI_KEY !== '' && OPENAI_ASSISTANT !== ''
    if (mayHear && onlyToVoice === 'desabilitada') return { listener: AI_SELECTED, category: 'text' }
    const canHear = OPENAI_KEY && OPENAI_ASSISTANT
    if (canHear && onlyToVoice === 'habilitada') return { listener: AI_SELECTED, category: 'audio' }
    if (!OPENAI_KEY && !OPENAI_ASSISTANT) return { category: 'audio' }
  }
  return { listener: aiSelected, category: instance.RESPONDER_AUDIO_POR_VOZ === 'habilitada' ? 'audio' : 'text' }
}
