import { forgetSaid } from '../bot/chat/index.ts'
import { settings, socketClients } from '../state.ts'
import { inBackground } from '../timing.ts'
import { connectWhatsApp, endSession } from '../whatsapp/sessions/index.ts'

/** Has every chat of an account begin a new conversation with its model. */
export async function resetChats(instanceId: string): Promise<true> {
  const record = settings.get(instanceId)
  if (!record) throw new Error(`As configurações da instância ${instanceId} não estão carregadas.`)
  // The engines load when they are first needed, not with the window.
  const { engineNamed } = await import('../bot/llm/index.ts')
  engineNamed(record.AI_SELECTED).clearSessions?.(instanceId)
  forgetSaid(instanceId)
  return true
}

/**
 * Changes an account's folder, and perhaps its name, while nobody writes there. Where the account was connected, it is
 * connected again with what the folder holds then, also when the change has failed.
 */
export async function whileDisconnected(instanceId: string, change: () => void, newName = instanceId): Promise<void> {
  const wasConnected = socketClients.get(instanceId) !== undefined
  await endSession(instanceId)
  let name = instanceId
  try {
    change()
    name = newName
  } finally {
    if (wasConnected) inBackground(`Conexão da instância ${name}`, () => connectWhatsApp(name))
  }
}
