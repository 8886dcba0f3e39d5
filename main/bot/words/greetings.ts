import { isCourtesy, plainWords } from './plain-words.ts'
import { isOnlyThanks } from './thanks.ts'

const greetings = [
  '[ ?]|oi+e?|ola|opa|alo|salve|fala( ai)?|e ?a[ei]|(bom|buen) dia+|boa (tarde|noite)|tem alguem ai',
  '(tudo|td) (bem|bom|certo|certinho|joia)|beleza|blz|como (vai|ta|estas?|estan)|que (tal|onda)',
  'hi|hey|hello|there|good (morning|afternoon|evening)|how are you( doing)?|hola+|holi|buen[oa]s?( (dias|tardes|noches))?',
  // Whoever is greeted.
  '(com )?(voces?|vcs?)|a todos|gente|pessoal|moc[oa]|flor|querid[oa]|senor(a|ita)?',
]
const greeting = new RegExp(`^(${greetings.join('|')})*$`)

/** Whether there is nothing in a text but greetings and courtesies. */
export const isGreeting = (text: string): boolean => isCourtesy(text) || greeting.test(plainWords(text))

/** Whether there is nothing in a text that wants an answer of its own beside other messages. */
export const saysNothing = (text: string): boolean => isOnlyThanks(text) || isGreeting(text)
