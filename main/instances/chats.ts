import { settings, socketClients } from '../state.ts'
import { connectWhatsApp, endSession } from '../whatsapp/sessions/index.ts'

/** The engines load when they are first needed, not with the window. */
const loadEngines = () => import('../bot/llm/index.ts')

/** Has every chat of an instance begin a new conversation with its model. */
export async function resetChats(instanceId: string): Promise<true> {
  const record = settings.get(instanceId)
  if (!record) throw new Error(`As configurações da instância ${instanceId} não estão carregadas.`)
  const { engineNamed } = await loadEngines()
  await engineNamed(record.AI_SELECTED)?.clearSessions?.(instanceId)
  return true
}

/** Ends an instance's connection, and with it all that the process remembers of its chats. */
export async function endChats(instanceId: string, how?: { logOut: boolean }): Promise<void> {
  await endSession(instanceId, how)
  const { engines } = await loadEngines()
  await Promise.all(engines.map(engine => engine.clearSessions?.(instanceId)))
}

/** Changes an instance's folder while nobody writes there. When that fails, the instance goes on as before. */
export async function whileDisconnected(instanceId: string, change: () => void): Promise<void> {
  const wasConnected = socketClients.has(instanceId)
  await endChats(instanceId)
  try {
    change()
  } catch (error) {
    if (wasConnected) await connectWhatsApp(instanceId)
    throw error
  }
}
