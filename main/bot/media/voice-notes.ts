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
  const transcribe = hasEars(instance, aiSelected) ? transcriberOf(aiSelected) : undefined
  if (!transcribe) {
    // The model answers the notice in its own words, but for records that say outright that there is no assistant.
    if (instance.OPENAI_ASSISTANT === '') return { category: 'audio', textContent: '', responseAI: nobodyHears }
    return { category: 'audio', textContent: nobodyHears }
  }
  const transcriptionText = await transcribe({ bufferAudio, messageId: msg.key.id, instanceId })
  console.log({ transcriptionText })
  return { category: 'audio', textContent: transcriptionText ?? '' }
}

/** An engine that has OpenAI hear for it needs the owner's key there. */
const hasEars = ({ OPENAI_KEY }: InstanceSettings, engine: AiEngine) =>
  !engineNamed(engine)?.borrowsEars || OPENAI_KEY !== ''

/** Who turns recordings into words for an engine. */
export function transcriberOf(name: AiEngine): Engine['transcribe'] {
  const engine = engineNamed(name)
  return engine?.borrowsEars ? completeEngine(name).transcribe : engine?.transcribe
}
