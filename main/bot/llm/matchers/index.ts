const asksSomething = (t: string) => t.includes('?')
import { yesOrNoIn } from '../../words/index.ts'
import { askOnce, type Caller, type OneShot } from '../one-shot.ts'
import { isOutage } from '../requests.ts'
import { isOnlyGreeting, readBookingReply } from './booking.ts'
import { parseMatchReply, readSureReply } from './replies.ts'
import {
  bookingInstructions,
  bookingPrompt,
  matchingInstructions,
  type OptionQuestion,
  type Options,
  optionPrompt,
  optionQuestions,
} from './texts.ts'


type MatchRequest = Caller & Options

interface OptionMatcher extends Omit<OneShot, 'instructions'> {
  asks: OptionQuestion
  read: (reply: string) => number | undefined
}

/** Gives the position of the option that a message means; nothing where the model is not sure of any. */
function optionMatcher({ asks, read, ...service }: OptionMatcher) {
  const instructions = () => matchingInstructions
  return async ({ message, before, prompts, facts, ...caller }: MatchRequest): Promise<number | undefined> => {
    if (!message) return undefined
    const prompt = optionPrompt(asks, { message, before, prompts, facts })
    const option = read(await replyOf({ ...service, instructions }, prompt, caller))
    // A model may name the number of an empty line.
    return option !== undefined && prompts[option] ? option : undefined
  }
}

/** Which file of the owner's list a message asks for. */
export const matchWithAI = optionMatcher({
  asks: optionQuestions.file,
  read: readSureReply,
  neutral: true,
  name: 'Arquivos',
})

/** Which of the owner's intents a message expresses. */
export const matchWithAIRESUMO = optionMatcher({
  asks: optionQuestions.intent,
  read: parseMatchReply,
  name: 'Matching',
})

/** Whether a message asks for what the billing assistant does. */
export const matchWithAIASAAS = optionMatcher({
  asks: optionQuestions.billing,
  read: parseMatchReply,
  name: 'Cobranças',
})

const bookingMatcher: OneShot = {
  instructions: () => bookingInstructions,
  temperature: 0.1,
  name: 'Agendamento',
}

/** What a message about an appointment wants, from 1 (a new one) to 4 (another time); nothing for any other message. */
export async function matchWithAIForScheduling(request: Omit<MatchRequest, 'prompts'>): Promise<number | undefined> {
  const { message, before = '', ...caller } = request
  const decision = yesOrNoIn(message)
  // A no asks for nothing, unless the shop has said what it does: "Você confirma?", "NÃO para cancelar".
  const mayCancel = /confirm/i.test(before) || before.split(/\P{L}+/u).some(word => yesOrNoIn(word) === 'no')
  const isRefusal = decision === 'no' && !mayCancel
  // A yes says what it answers, and so does "bora" to "Vamos marcar?", or "na vdd 9h" to "Está confirmado para as 20:00".
  const isAnswer = decision === 'yes' || (!isRefusal && (asksSomething(before) || /\d/.test(message)))
  const said = isAnswer ? `${before}\n${message}` : message
  if (isOnlyGreeting(said)) return undefined
  return readBookingReply(await replyOf(bookingMatcher, bookingPrompt(message, before), caller), said)
}

const ordinary = new Set(['-1,0', '0'])

/**
 * A failure that may pass is raised: the customer's wish is read when the service is back. After any other one his message
 * goes its usual way.
 */
async function replyOf(service: OneShot, prompt: string, caller: Caller): Promise<string> {
  try {
    const reply = (await askOnce(service, prompt, caller)) ?? ''
    // Most messages mean none of what is asked for.
    if (!ordinary.has(reply)) console.log(`🎯 ${service.name}:`, reply)
    return reply
  } catch (error) {
    console.error(`❌ ${service.name}:`, error)
    if (isOutage(error)) throw error
    return ''
  }
}
