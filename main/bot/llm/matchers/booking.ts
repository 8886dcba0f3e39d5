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
  'hey',
  'good morning',
  'good afternoon',
  'good evening',
  'how are you',
  'hola',
  'buenos días',
  'buenas tardes',
  'buenas noches',
  'buenas',
  'qué tal',
]

const longestFirst = greetings.toSorted((one, other) => other.length - one.length)
const greeting = new RegExp(`(?<!\\p{L})(${longestFirst.join('|')})(?!\\p{L})`, 'gu')

const LONGEST_EMPTY_PHRASE = 4

/** Whether there is nothing in a message but greetings and courtesies, so that no model has to read it. */
export function isOnlyGreeting(message: string): boolean {
  const text = message.trim().toLowerCase()
  if (bookingWords.includes(text)) return false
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
  'book',
  'appointment',
  'schedule',
  'cancel',
  'cita',
  'turno',
]

const LONGEST_VAGUE_MESSAGE = 10
const CATEGORIES = 4

/** The kind of matter that the model has found, where the customer's own words suffice for one. */
export function readBookingReply(reply: string, message: string): number | undefined {
  const category = Number(/\d+/.exec(reply)?.[0] ?? 0)
  const isClear =
    message.length > LONGEST_VAGUE_MESSAGE || bookingWords.some(word => message.toLowerCase().includes(word))
  return isClear && category >= 1 && category <= CATEGORIES ? category : undefined
}
