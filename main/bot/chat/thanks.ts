import { isOnlyThanks, mayAgree } from '../words/index.ts'
import type { ChatAddress } from './chat-map.ts'
import { lastRead } from './latest-words.ts'
import { askerOf, asksSomething } from './questions.ts'
import { hasExcludedNumbersByIntervention as isWithPerson } from './takeover.ts'

/** Whether a customer only says thanks, and waits for nothing: "perfeito" to "Posso separar um?" is a yes. */
export const saysThanks = (chat: ChatAddress, words: string): boolean =>
  isOnlyThanks(words) && !(mayAgree(words) && isOffered(chat))

/** Whether the assistant has asked him something last that no dialogue waits for. */
const isOffered = (chat: ChatAddress): boolean => asksSomething(lastRead(chat)) && !askerOf(chat) && !isWithPerson(chat)
