import { settings } from '../../state.ts'
import { after } from '../../timing.ts'
import { IdMap, WorkMap } from '../chat/index.ts'
import type { Arrival } from './arrival.ts'

const knownChats = new IdMap<true>()

/** Each lets a first message go on, by its chat. */
const held = new WorkMap<() => void>()

/** Ends the wait of an account's first messages. */
export function letIn(instanceId: string): void {
  for (const [, goesOn] of held.entries(instanceId)) goesOn()
}

/** Holds a customer's first message since the application was started for as long as the owner wants. */
export function holdFirstMessage(arrival: Arrival): boolean | Promise<boolean> {
  const { instanceId, chatId, msg } = arrival
  // Where the owner writes himself, an answer may be on its way.
  if (msg.key.fromMe || knownChats.has(chatId)) return false
  knownChats.set(chatId, true)
  const seconds = Number.parseInt(
    String(settings.get(instanceId)!.TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS),
    10,
  )
  if (!(seconds > 0)) {
    console.log(`👋 Primeira mensagem de ${chatId}; sem tempo de espera configurado`)
    return false
  }
  console.log(`👋 Primeira mensagem de ${chatId}; aguardando ${seconds} segundos`)
  return holds(arrival, seconds * 1000)
}

async function holds(arrival: Arrival, milliseconds: number): Promise<false> {
  const { promise, resolve } = Promise.withResolvers<void>()
  held.set(arrival, resolve)
  after(milliseconds, resolve)
  await promise
  held.delete(arrival)
  console.log(`👋 Espera concluída; a conversa ${arrival.chatId} continua`)
  return false
}
