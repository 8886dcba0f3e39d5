import { type Engine, patiently } from '../llm/index.ts'
import { quotedIn } from '../media/index.ts'
import type { Turn } from '../turn.ts'

/** Asks the engine until it answers or has failed for good. The chat is free again before the answer goes out. */
export async function retryRequest(turn: Turn, ask: Engine['reply']): Promise<string | undefined> {
  const { chatId, instanceId, question, ends } = turn
  const currentMessage = [...quotesIn(turn), question].join('\n')
  try {
    return await patiently(() => ask({ currentMessage, chatId, instanceId }))
  } finally {
    ends()
  }
}

const LONGEST_QUOTE = 1000

/** "Quero este" means what it quotes. */
function quotesIn({ heard }: Turn): string[] {
  const quotes = heard.flatMap(({ msg }) => quotedIn(msg) ?? [])
  return quotes.map(quote => `[Em resposta a: "${quote.slice(0, LONGEST_QUOTE)}"]`)
}
