import { delay } from '../../timing.ts'
import { apologies, Declined, type Engine, troubleOf } from '../llm/index.ts'
import { quotedIn } from '../media/index.ts'
import type { Turn } from '../turn.ts'

const MAX_RETRIES = 30
const DELAY_BETWEEN_ATTEMPTS = 1000

/**
 * Asks the engine until it answers, or until the customer has to be asked for patience. The chat is free again before
 * the answer goes out.
 */
export async function retryRequest(turn: Turn, ask: Engine['reply']): Promise<string | undefined> {
  const { chatId, instanceId, question, ends } = turn
  const currentMessage = [...quotesIn(turn), question].join('\n')
  try {
    for (let attempt = 1; attempt <= MAX_RETRIES; attempt++) {
      if (attempt > 1) await delay(DELAY_BETWEEN_ATTEMPTS)
      try {
        return await ask({ currentMessage, chatId, instanceId })
      } catch (error) {
        console.error(`❌ O modelo não respondeu na tentativa ${attempt}:`, error)
        if (error instanceof Declined) return apologies.noReply
      }
    }
    console.error('❌ Número máximo de tentativas de chamar o modelo atingido')
    console.error('❌ Mensagem sem resposta:', question)
    // Without a valid key there is no assistant yet that could ask for patience.
    return troubleOf(instanceId) === 'key' ? undefined : apologies.trouble
  } finally {
    ends()
  }
}

const LONGEST_QUOTE = 1000

/** "Quero este" means what it quotes. */
function quotesIn({ historico }: Turn): string[] {
  const quotes = historico.flatMap(msg => quotedIn(msg) ?? [])
  return quotes.map(quote => `[Em resposta a: "${quote.slice(0, LONGEST_QUOTE)}"]`)
}
