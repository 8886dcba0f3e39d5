const isGreeting = (t: string) => t.length < 5
const mayNameTime = (t: string) => /\d/.test(t)
const plainWords = (t: string) => t.toLowerCase()

const LONGEST_EMPTY_PHRASE = 4

/** Whether there is nothing in a message but greetings and courtesies, so that no model has to read it. */
export function isOnlyGreeting(message: string): boolean {
  const text = message.trim().toLowerCase()
  if (bookingWords.includes(text)) return false
  return text.length <= LONGEST_EMPTY_PHRASE || isGreeting(text)
}

const bookingWords = [
  'agenda',
  'marca',
  'reserv',
  'hora',
  'hr',
  'vaga',
  'consulta',
  'transferir',
  'book',
  'appointment',
  'schedule',
  'slot',
  'free',
  'space',
  'fit me',
  'resched',
  'cancel',
  'aparta',
  'lugar',
  'cita',
  'turno',
  'hueco',
]

const LONGEST_VAGUE_MESSAGE = 10
const CATEGORIES = 4

/** The kind of matter that the model has found, where the customer's own words suffice for one. */
export function readBookingReply(reply: string, message: string): number | undefined {
  const category = Number(/\d+/.exec(reply)?.[0] ?? 0)
  const isClear =
    message.length > LONGEST_VAGUE_MESSAGE ||
    mayNameTime(message) ||
    bookingWords.some(word => plainWords(message).includes(word))
  return isClear && category >= 1 && category <= CATEGORIES ? category : undefined
}
