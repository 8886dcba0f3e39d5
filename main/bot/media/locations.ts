import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { rememberWords } from '../chat/index.ts'
import type { Chat } from '../sending/index.ts'
import { partOf } from './content.ts'
import { typedIn } from './received.ts'

/** Answers a location with the owner's fixed text; false when the message is none, or the owner has no such text. */
export async function processNonTextMessage(arrival: Chat & { msg: WaMessage }): Promise<boolean> {
  const { msg, instanceId } = arrival
  if (!partOf(msg, 'locationMessage') && !partOf(msg, 'liveLocationMessage')) return false
  const text = settings.get(instanceId)!.MENSAGEM_PARA_ENVIAR_QUANDO_RECEBER_TIPO_DESCONHECIDO
  if (!text.trim()) return false
  // Whoever of the staff gets back to him has to know where he is.
  rememberWords(arrival, 'customer', typedIn(msg))
  await arrival.say(text)
  return true
}
