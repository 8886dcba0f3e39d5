import type { WaMessage, WaSession } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { sendMessage } from '../sending/index.ts'
import { partOf } from './content.ts'

interface Arrival {
  msg: WaMessage
  sock: WaSession
  chatId: string
  instanceId: string
}

/** Answers a location with the owner's fixed text; false when the message is none. */
export async function processNonTextMessage({ msg, sock, chatId, instanceId }: Arrival): Promise<boolean> {
  if (!partOf(msg, 'locationMessage') && !partOf(msg, 'liveLocationMessage')) return false
  const messageToSend = settings.get(instanceId)!.MENSAGEM_PARA_ENVIAR_QUANDO_RECEBER_TIPO_DESCONHECIDO
  await sendMessage({ sock, chatId, messageToSend, instanceId })
  return true
}
