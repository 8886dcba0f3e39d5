import { numberOf } from '../../../shared/phone-numbers.ts'
import type { FlowRecord } from '../../../shared/settings.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { inBackground } from '../../timing.ts'

export interface MessageForFlow {
  instanceId: string
  chatId: string
  messageType?: string
  msg: WaMessage
}

/** Passes a message on to the owner's system behind a flow; nobody waits for it. */
export function postToFlow(flow: FlowRecord, message: MessageForFlow): void {
  const { nome, webhookUrl } = flow
  if (!webhookUrl) {
    console.log(`🔀 O fluxo "${nome}" não tem webhook`)
    return
  }
  const webhook = `webhook do fluxo "${nome}" (${hostOf(webhookUrl)})`
  inBackground(`Envio ao ${webhook}`, async () => {
    const fault = await post(webhookUrl, bodyFor(flow, message))
    if (fault) console.error(`❌ O ${webhook} não recebeu a mensagem: ${fault}`)
    else console.log(`🔀 Mensagem enviada ao ${webhook}`)
  })
}

/** The rest of the address may hold a password. */
export const hostOf = (address: string) => URL.parse(address)?.origin ?? 'endereço inválido'

const PATIENCE_MS = 10_000

/** Gives the reason when the message did not arrive. */
export async function post(address: string, body: object): Promise<string | undefined> {
  try {
    const headers = { 'Content-Type': 'application/json' }
    const signal = AbortSignal.timeout(PATIENCE_MS)
    const response = await fetch(address, { method: 'POST', headers, body: JSON.stringify(body), signal })
    await response.body?.cancel()
    return response.ok ? undefined : `${response.status} ${response.statusText}`
  } catch (error) {
    // The message of such an error may hold the address.
    const { cause, name } = error as Error & { cause?: { code?: string } }
    return cause?.code ?? name
  }
}

function bodyFor(flow: FlowRecord, { instanceId, chatId, messageType, msg }: MessageForFlow): object {
  const { key, messageTimestamp, pushName, message } = msg
  const { id, nome, palavraChave, apenasWebhookSaida, gatilhoPorConversaIniciada } = flow
  return {
    instanceId,
    chatId: numberOf(chatId),
    fromMe: key.fromMe,
    messageType,
    timestamp: messageTimestamp,
    pushName,
    message,
    fluxo: {
      id,
      nome,
      palavraChave,
      apenasWebhookSaida: Boolean(apenasWebhookSaida),
      gatilhoPorConversaIniciada: Boolean(gatilhoPorConversaIniciada),
    },
    key: { remoteJid: key.remoteJid, remoteJidAlt: key.remoteJidAlt, id: key.id },
  }
}
