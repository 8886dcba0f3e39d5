const greetings = [
  'oi',
  'oiii',
  'olá',
  'opa',
  'hi',
  'hello',
  'bom dia',
  'boa tarde',
  'boa noite',
  'tudo bem',
  'como vai',
  'obrigado',
  'obrigada',
]
/** Whole ones only: "depois" greets nobody. */
const greeting = new RegExp(`(?<!\\p{L})(${greetings.join('|')})(?!\\p{L})`, 'gu')

const LONGEST_EMPTY_MESSAGE = 4

/** A message that is very short or holds nothing but greetings asks for nothing: no model has to read it. */
export function isOnlyGreeting(message: string): boolean {
  const text = message.trim().toLowerCase()
  return text.length <= LONGEST_EMPTY_MESSAGE || !/[\p{L}\d]/u.test(text.replace(greeting, ''))
}

const bookingWords = [
  'agendar',
  'marcar',
  'reservar',
  'reagendar',
  'cancel',
  'horário',
  'vaga',
  'book',
  'schedul',
  'cita',
  'turno',
]

const LONGEST_VAGUE_MESSAGE = 10
const CATEGORIES = 4

/** Whether the model has found a matter of appointments, and the message says enough for one. */
export function isAboutAppointments(reply: string, message: string): boolean {
  const category = Number(/\d+/.exec(reply)?.[0] ?? 0)
  const text = message.toLowerCase()
  const isClear = message.length > LONGEST_VAGUE_MESSAGE || bookingWords.some(word => text.includes(word))
  return isClear && category >= 1 && category <= CATEGORIES
}
