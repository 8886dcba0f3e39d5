import { byLanguage } from '../util/index.ts'

/** What the staff reads of customers whom the owner leaves to them. */
export const textsOf = byLanguage({
  pt: {
    whatIsWanted: 'O que o cliente quer',
    hasAdded: 'O cliente que espera por vocês escreveu de novo.',
  },
  en: {
    whatIsWanted: 'What the customer wants',
    hasAdded: 'The customer who is waiting for you has written again.',
  },
  es: {
    whatIsWanted: 'Lo que quiere el cliente',
    hasAdded: 'El cliente que espera por ustedes volvió a escribir.',
  },
})
