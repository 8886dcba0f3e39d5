import { byLanguage } from '../util/index.ts'

/** What the staff reads of customers whom the owner leaves to them. */
export const textsOf = byLanguage({
  pt: {
    whatIsWanted: 'O que o cliente quer',
    hasAdded: 'O cliente que espera por vocês escreveu de novo.',
    isForgotten: 'Um cliente espera a resposta de vocês.',
  },
  en: {
    whatIsWanted: 'What the customer wants',
    hasAdded: 'The customer who is waiting for you has written again.',
    isForgotten: 'A customer is waiting for your reply.',
  },
  es: {
    whatIsWanted: 'Lo que quiere el cliente',
    hasAdded: 'El cliente que espera por ustedes volvió a escribir.',
    isForgotten: 'Un cliente espera la respuesta de ustedes.',
  },
})
