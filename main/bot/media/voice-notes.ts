import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { type ChatAddress, ChatMap } from '../chat/index.ts'
import { engineNamed, patiently } from '../llm/index.ts'
import { roomFor } from '../util/index.ts'
import { bytesOf, download, whenThereIsRoom } from './download.ts'

/** Nobody's recordings take all the memory that there is for everybody's. */
const MOST_BYTES_OF_ONE = 10 * 2 ** 20
const shares = new ChatMap<ReturnType<typeof roomFor>>()

/** The words of a recording. */
export function spokenIn(chat: ChatAddress, msg: WaMessage): Promise<string> {
  const share = shares.get(chat) ?? roomFor(MOST_BYTES_OF_ONE)
  shares.set(chat, share)
  return share(bytesOf(msg), () => whenThereIsRoom([msg], () => writeDown(chat.instanceId, msg)))
}

async function writeDown(instanceId: string, msg: WaMessage): Promise<string> {
  const name = settings.get(instanceId)!.AI_SELECTED
  const transcribe = engineNamed(name).transcribe
  if (!transcribe) throw new Error(`O modelo de IA '${name}' não ouve mensagens de voz`)
  const recording = { bufferAudio: await download(msg), instanceId }
  return patiently(() => transcribe(recording))
}
