import { byLanguage } from '../util/index.ts'

/** What the staff reads of customers whom the owner leaves to them. */
export const textsOf = byLanguage({
  pt: {
    whatIsWanted: 'O que o cliente quer',
    hasAdded: 'O cliente que espera por vocês escreveu de novo.',
    isForgotten: 'Um cliente escreveu há uma hora e espera a resposta de vocês.',
  },
  en: {
    whatIsWanted: 'What the customer wants',
    hasAdded: 'The customer who is waiting for you has written again.',
    isForgotten: 'A customer wrote an hour ago and is waiting for your reply.',
  },
  es: {
    whatIsWanted: 'Lo que quiere el cliente',
    hasAdded: 'El cliente que espera por ustedes volvió a escribir.',
    isForgotten: 'Un cliente escribió hace una hora y espera la respuesta de ustedes.',
  },
})
