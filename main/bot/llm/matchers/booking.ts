import { type MatchResult, noMatch } from './replies.ts'

const greetings = [
  'oi',
  'oiii',
  'olá',
  'ola',
  'hi',
  'hello',
  'bom dia',
  'boa tarde',
  'boa noite',
  'tudo bem',
  'tudo bom',
  'como vai',
  'como ta',
]

const longestFirst = greetings.toSorted((one, other) => other.length - one.length)
const greeting = new RegExp(`(?<!\\p{L})(${longestFirst.join('|')})(?!\\p{L})`, 'gu')

const LONGEST_EMPTY_PHRASE = 4

/** Whether there is nothing in a message but greetings and courtesies, so that no model has to read it. */
export function isOnlyGreeting(message: string): boolean {
  const text = message.trim().toLowerCase()
  return text.length <= LONGEST_EMPTY_PHRASE || !/[\p{L}\p{N}]/u.test(text.replace(greeting, ''))
}

const bookingWords = [
  'agendar',
  'agendamento',
  'marcar',
  'reserva',
  'horário',
  'consulta',
  'cancelar',
  'reagendar',
  'transferir',
]

const LONGEST_VAGUE_MESSAGE = 10
const CATEGORIES = 4

/** Reads the category that the model has found; how sure it is depends on the customer's own words. */
export function readBookingReply(reply: string, message: string): MatchResult {
  const category = Number(/\d+/.exec(reply)?.[0] ?? 0)
  console.log('🎯 Categoria do agendamento:', category)
  if (category < 1 || category > CATEGORIES) {
    console.log('A mensagem não foi classificada como assunto de agendamento')
    return noMatch
  }
  const hasBookingWord = bookingWords.some(word => message.toLowerCase().includes(word))
  const confidenceScore = hasBookingWord ? 0.95 : message.length > LONGEST_VAGUE_MESSAGE ? 0.8 : 0.7
  console.log(`📊 Confiança: ${confidenceScore} (palavra-chave: ${hasBookingWord})`)
  return { semanticallyMatchedIndex: category, confidenceScore }
}
