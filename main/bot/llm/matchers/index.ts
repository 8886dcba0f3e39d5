import { askOnce, type Caller, type OneShot } from '../one-shot.ts'
import { isOnlyGreeting, readBookingReply } from './booking.ts'
import { type MatchResult, noMatch, parseMatchReply, readSureReply } from './replies.ts'
import {
  bookingInstructions,
  bookingPrompt,
  confidence,
  matchingInstructions,
  type OptionQuestion,
  optionPrompt,
} from './texts.ts'

export type { MatchResult }

interface MatchRequest extends Caller {
  message: string
  /** The options by position; a position may be empty. */
  prompts: string[]
}

interface OptionMatcher extends Omit<OneShot, 'instructions'> {
  asks: OptionQuestion
  read(reply: string, optionCount: number): MatchResult
}

const optionMatcher =
  ({ asks, read, ...service }: OptionMatcher) =>
  ({ message, prompts, ...caller }: MatchRequest): Promise<MatchResult> =>
    match(
      { ...service, instructions: () => matchingInstructions },
      caller,
      optionPrompt(asks, message, prompts),
      reply => read(reply, prompts.length),
    )

/** Which file of the owner's list a message asks for; a doubtful match counts as none. */
export const matchWithAI = optionMatcher({
  asks: {
    question:
      'pede claramente algum arquivo, documento ou informação que possa corresponder a um dos prompts listados abaixo',
    whenSo: 'pedir um arquivo, um documento ou uma informação específica que um dos prompts disponíveis atenda',
    whenNot: 'não corresponder claramente a nenhum deles',
    confidence: confidence.asNumber,
  },
  read: readSureReply,
  neutral: true,
  label: { GEMINI: 'Arquivos', GROK: 'Arquivos' },
})

/** Which of the owner's intents a message expresses. */
export const matchWithAIRESUMO = optionMatcher({
  asks: {
    question: 'corresponde claramente a um dos prompts listados abaixo',
    whenSo: 'corresponder a um dos prompts disponíveis',
    whenNot: 'for apenas uma saudação ou um agradecimento, ou se nada nela corresponder claramente a um prompt',
    confidence: confidence.asDecimals,
  },
  read: parseMatchReply,
  label: { GEMINI: 'Matching', GROK: 'Matching' },
})

/** Whether a message asks for what the billing assistant does. */
export const matchWithAIASAAS = optionMatcher({
  asks: {
    question: 'contém um pedido que possa corresponder a um dos prompts listados abaixo',
    whenSo: 'contiver um pedido que possa corresponder a um dos prompts disponíveis',
    whenNot: 'for um agradecimento ou não contiver um pedido',
    confidence: confidence.asDecimals,
  },
  read: parseMatchReply,
  label: { GEMINI: 'Cobranças', GROK: 'Cobranças' },
})

const bookingMatcher: OneShot = {
  instructions: () => bookingInstructions,
  temperature: 0.1,
  label: { GEMINI: 'Agendamento', GROK: 'Agendamento' },
}

/** Whether a message is about a booking; the index is the kind of matter, from 1 (a new one) to 4 (another time). */
export async function matchWithAIForScheduling({
  message,
  ...caller
}: Omit<MatchRequest, 'prompts'>): Promise<MatchResult> {
  if (isOnlyGreeting(message)) {
    console.log(`🚫 A mensagem é só uma saudação: "${message}"`)
    return noMatch
  }
  return match(bookingMatcher, caller, bookingPrompt(message), reply => readBookingReply(reply, message))
}

/** A failure is no match: the customer's message then goes its usual way. */
async function match(
  service: OneShot,
  caller: Caller,
  prompt: string,
  read: (reply: string) => MatchResult,
): Promise<MatchResult> {
  const { AI_SELECTED } = caller
  console.log(`📩 Enviando o prompt para análise (${AI_SELECTED}):`, prompt)
  try {
    const reply = await askOnce(service, prompt, caller)
    console.log(`🔍 Resposta bruta de ${AI_SELECTED}:`, reply)
    if (!reply) throw new Error(`IA não respondeu: ${AI_SELECTED}`)
    return read(reply)
  } catch (error) {
    console.error('Erro:', error)
    return noMatch
  }
}
