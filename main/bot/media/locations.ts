import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import type { ChatAddress } from '../chat/index.ts'
import { chat } from '../sending/index.ts'
import { partOf } from './content.ts'

/** Answers a location with the owner's fixed text; false when the message is none. */
export function processNonTextMessage({ msg, instanceId, chatId }: ChatAddress & { msg: WaMessage }): boolean {
  if (!partOf(msg, 'locationMessage') && !partOf(msg, 'liveLocationMessage')) return false
  const text = settings.get(instanceId)!.MENSAGEM_PARA_ENVIAR_QUANDO_RECEBER_TIPO_DESCONHECIDO
  inBackground('Resposta a uma localização', () => chat(instanceId, chatId).say(text))
  return true
}
