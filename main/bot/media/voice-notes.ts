import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { createOrder } from '../../timing.ts'
import type { ChatAddress } from '../chat/index.ts'
import { engineNamed, patiently } from '../llm/index.ts'
import { download, whenThereIsRoom } from './download.ts'

/** One customer's recordings are heard one by one, so that they don't keep those of others waiting. */
const inOrder = createOrder()

/** The words of a recording. */
export const hear = ({ instanceId, chatId }: ChatAddress, msg: WaMessage): Promise<string> =>
  inOrder(`${instanceId} ${chatId}`, () =>
    whenThereIsRoom([msg], async () => {
      const name = settings.get(instanceId)!.AI_SELECTED
      const transcribe = engineNamed(name)?.transcribe
      if (!transcribe) throw new Error(`O modelo de IA '${name}' não ouve mensagens de voz`)
      const recording = { bufferAudio: await download(msg), instanceId }
      return patiently(() => transcribe(recording))
    }),
  )
