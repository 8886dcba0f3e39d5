import { inBackground } from '../../timing.ts'
import { answered, awaited, type ChatAddress, type Heard } from '../chat/index.ts'
import { partOf } from '../media/index.ts'
import { turnOf } from '../turn.ts'

/**
 * Answers a location with the owner's fixed text, or with nothing where he has emptied it. False when the message is
 * none, or a dialogue waits for the customer, which asks again.
 */
export function processNonTextMessage(message: ChatAddress & Heard): boolean {
  const { msg } = message
  const isLocation = partOf(msg, 'locationMessage') || partOf(msg, 'liveLocationMessage')
  if (!isLocation || awaited(message)) return false
  const turn = turnOf(message, [message])
  inBackground('Resposta a uma localização', async () => {
    await turn.say(turn.settings.MENSAGEM_PARA_ENVIAR_QUANDO_RECEBER_TIPO_DESCONHECIDO)
    answered(turn)
  })
  return true
}
