import { delay } from '../../timing.ts'
import type { Turn } from '../turn.ts'

const MAX_RETRIES = 30
const DELAY_BETWEEN_ATTEMPTS = 1000

/** Asks the engine until it answers. The chat is free again before the answer goes out. */
export async function retryRequest({ handler, chatId, instanceId, text, ends }: Turn): Promise<string | undefined> {
  try {
    for (let attempt = 1; attempt <= MAX_RETRIES; attempt++) {
      if (attempt > 1) await delay(DELAY_BETWEEN_ATTEMPTS)
      try {
        return await handler({ currentMessage: text, chatId, instanceId })
      } catch (error) {
        console.error(`❌ O modelo não respondeu na tentativa ${attempt}:`, error)
      }
    }
    console.error('❌ Número máximo de tentativas de chamar o modelo atingido')
    console.error('❌ Mensagem sem resposta:', text)
    return undefined
  } finally {
    ends()
  }
}
