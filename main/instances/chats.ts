import { forgetWords, isSpeaking } from '../bot/chat/index.ts'
import { settings, socketClients } from '../state.ts'
import { delay, inBackground } from '../timing.ts'
import { connectWhatsApp, endSession } from '../whatsapp/sessions/index.ts'

/** Has every chat of an account begin a new conversation with its model. */
export async function resetChats(instanceId: string): Promise<true> {
  const record = settings.get(instanceId)
  if (!record) throw new Error(`As configurações da instância ${instanceId} não estão carregadas.`)
  // The engines load when they are first needed, not with the window.
  const { engineNamed } = await import('../bot/llm/index.ts')
  engineNamed(record.AI_SELECTED).clearSessions?.(instanceId)
  forgetWords(instanceId)
  return true
}

/** The owner waits for the end of a sentence, but not of a long film that a model watches. */
const MOST_SECONDS_OF_WORK = 15

/**
 * Changes an account's folder, and its name with it if need be, while nobody writes there. Who was connected is so
 * again afterwards, and goes on with what its folder holds; when the change fails, everything goes on as before.
 */
export async function whileDisconnected(instanceId: string, change: () => void, newName = instanceId): Promise<void> {
  const wasConnected = socketClients.has(instanceId)
  const { isTakingIn, letIn } = await import('../bot/router/index.ts')
  const isInTheMiddle = () => isTakingIn(instanceId) || isSpeaking(instanceId)
  for (let seconds = 0; isInTheMiddle() && seconds < MOST_SECONDS_OF_WORK; seconds++) {
    letIn(instanceId)
    await delay(1000)
  }
  await endSession(instanceId)
  let name = instanceId
  try {
    change()
    name = newName
  } finally {
    if (wasConnected) inBackground(`Conexão da instância ${name}`, () => connectWhatsApp(name))
  }
}
