import { plainWords } from './plain-words.ts'

const greetings =
  /^([ ?]|oi+|ola|opa|e ai|hi( there)?|hey|hello|hola|bom dia|boa (tarde|noite)|good (morning|afternoon|evening)|buen(o|a)s( (dias|tardes|noches))?|tudo (bem|bom|certo)|td bem|como (vai|ta|estas?)|how are you|que tal|por favor)*$/

/** Whether there is nothing in a text but greetings and courtesies. */
export const isGreeting = (text: string): boolean => greetings.test(plainWords(text))
