import { LatestMap } from '../../latest-map.ts'
import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import type { Arrival } from './arrival.ts'

const knownChats = new LatestMap<string, true>()

/** Holds a chat's first message since the application was started for as long as the owner wants. */
export async function holdFirstMessage({ instanceId, chatId }: Arrival): Promise<boolean> {
  if (knownChats.has(chatId)) return false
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
  await delay(seconds * 1000)
  console.log(`👋 Espera concluída; a conversa ${chatId} continua`)
  return false
}
