import { askOnce, type Caller, type OneShot } from '../one-shot.ts'
import { isOnlyGreeting, readBookingReply } from './booking.ts'
import { type MatchResult, noMatch, parseMatchReply, readSureReply } from './replies.ts'
import {
  bookingInstructions,
  bookingPrompt,
  matchingInstructions,
  type OptionQuestion,
  optionPrompt,
  optionQuestions,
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

function optionMatcher({ asks, read, ...service }: OptionMatcher) {
  const instructions = () => matchingInstructions
  return ({ message, prompts, ...caller }: MatchRequest): Promise<MatchResult> =>
    match({ ...service, instructions }, caller, optionPrompt(asks, message, prompts), reply =>
      read(reply, prompts.length),
    )
}

/** Which file of the owner's list a message asks for; a doubtful match counts as none. */
export const matchWithAI = optionMatcher({
  asks: optionQuestions.file,
  read: readSureReply,
  neutral: true,
  label: 'Arquivos',
})

/** Which of the owner's intents a message expresses. */
export const matchWithAIRESUMO = optionMatcher({
  asks: optionQuestions.intent,
  read: parseMatchReply,
  label: 'Matching',
})

/** Whether a message asks for what the billing assistant does. */
export const matchWithAIASAAS = optionMatcher({
  asks: optionQuestions.billing,
  read: parseMatchReply,
  label: 'Cobranças',
})

const bookingMatcher: OneShot = {
  instructions: () => bookingInstructions,
  temperature: 0.1,
  label: 'Agendamento',
}

/** Whether a message is about a booking; the index is the kind of matter, from 1 (a new one) to 4 (another time). */
export async function matchWithAIForScheduling(request: Omit<MatchRequest, 'prompts'>): Promise<MatchResult> {
  const { message } = request
  if (isOnlyGreeting(message)) {
    console.log(`🚫 A mensagem é só uma saudação: "${message}"`)
    return noMatch
  }
  return match(bookingMatcher, request, bookingPrompt(message), reply => readBookingReply(reply, message))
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
