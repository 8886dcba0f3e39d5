import { isCourtesy, plainWords } from './plain-words.ts'
import { isOnlyThanks } from './thanks.ts'

const greetings =
  /^([ ?]|oi+|ola|opa|e ai|hi( there)?|hey|hello|hola+|holi|bom dia|buen dia|boa (tarde|noite)|good (morning|afternoon|evening)|buen(o|a)s( (dias|tardes|noches))?|tudo (bem|bom|certo)|td bem|como (vai|ta|estas?|estan)|how are you|que (tal|onda))*$/

/** Whether there is nothing in a text but greetings and courtesies. */
export const isGreeting = (text: string): boolean => isCourtesy(text) || greetings.test(plainWords(text))

/** Whether there is nothing in a text that wants an answer of its own beside other messages. */
export const saysNothing = (text: string): boolean => isOnlyThanks(text) || isGreeting(text)
