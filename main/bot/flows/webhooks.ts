import type { FlowRecord } from '../../../shared/settings.ts'
import { createOrder, inBackground } from '../../timing.ts'
import { reportSystem } from '../../whatsapp/status.ts'
import type { ChatAddress } from '../chat/index.ts'
import { hostOf, post } from './post.ts'

const inOrder = createOrder()

/** Sends the system behind a flow what concerns a chat, after all that it was sent of it before. Nobody waits for it. */
export function postToFlow({ nome, webhookUrl }: FlowRecord, { instanceId, chatId }: ChatAddress, body: object): void {
  if (!webhookUrl) {
    console.log(`🔀 O fluxo "${nome}" não tem webhook`)
    return
  }
  const name = `webhook do fluxo "${nome}" (${hostOf(webhookUrl)})`
  inBackground(`Envio ao ${name}`, () =>
    inOrder(`${chatId} ${webhookUrl}`, async () => {
      const fault = await post(webhookUrl, body)
      reportSystem(instanceId, webhookUrl, !fault)
      if (fault) console.error(`❌ O ${name} não recebeu a mensagem: ${fault}`)
      else console.log(`🔀 Mensagem enviada ao ${name}`)
    }),
  )
}
