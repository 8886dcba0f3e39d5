import type { Heard } from './chat/index.ts'
import { readWords } from './llm/index.ts'
import { bringsFile } from './media/index.ts'
import type { Turn } from './turn.ts'
import { saysNothing } from './words/index.ts'

/** Where one wish may end and another begin. */
const SEAM = /(?<=[.!?;,])\s+|\n+|(?<=\S)\s+(?=(?:e|mas|tamb[eé]m|tambi[eé]n|além|aproveita|and|also|y|además)\s)/iu

/**
 * What a customer wants besides a wish that is seen to, in his own messages; nothing where that was all. Most messages hold
 * one wish, and no model has to read those again.
 */
export async function otherWishes(turn: Turn, wish: string): Promise<Heard[] | undefined> {
  const parts = turn.heard.flatMap(({ words }, place) =>
    words.split(SEAM).flatMap(part => (saysNothing(part) ? [] : { words: part, place })),
  )
  if (parts.length < 2) return undefined
  const prompt = whatElse(parts, wish)
  const reply = (await readWords({ prompt, instanceId: turn.instanceId })) ?? ''
  const numbers = /^[\d, ]+\.?$/.test(reply) ? reply.split(/\D+/) : []
  const others = parts.filter((_, index) => numbers.includes(String(index + 1)))
  if (others.length === 0) return undefined
  return turn.heard.flatMap((message, place) => {
    const words = others.flatMap(part => (part.place === place ? part.words : [])).join(' ')
    return words || bringsFile(message.msg) ? { ...message, words } : []
  })
}

const whatElse = (parts: { words: string }[], wish: string): string =>
  `Um cliente escreveu a uma loja pelo WhatsApp:
${parts.map(({ words }, index) => `${index + 1}. ${words}`).join('\n')}

A loja já está cuidando disto: ${wish}. Em quais dessas partes ele pede ou pergunta outra coisa, que não tem a ver com isso e ainda espera resposta? Responda apenas com os números delas, separados por vírgula, ou com 0 se não há nenhuma.`
