import { plainWords } from './plain-words.ts'

const greetings =
  /^([ ?]|oi+|ola|opa|e ai|hi( there)?|hey|hello|hola+|holi|bom dia|buen dia|boa (tarde|noite)|good (morning|afternoon|evening)|buen(o|a)s( (dias|tardes|noches))?|tudo (bem|bom|certo)|td bem|como (vai|ta|estas?|estan)|how are you|que (tal|onda)|por favor)*$/

/** Whether there is nothing in a text but greetings and courtesies. */
export const isGreeting = (text: string): boolean => greetings.test(plainWords(text))
