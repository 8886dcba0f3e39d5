import { byLanguage } from '../util/index.ts'

/** The answers to a customer who asks for a file of the owner's list. */
export const textsOf = byLanguage({
  pt: {
    fileCaption: 'Aqui está o arquivo que você pediu! 😊',
    fileNotFound: 'Desculpe! Não encontrei o arquivo que você pediu. 😕',
    fileNotSent: 'Desculpe! Não consegui enviar o arquivo que você pediu. 😕',
  },
  en: {
    fileCaption: 'Here is the file that you asked for! 😊',
    fileNotFound: 'Sorry! I could not find the file that you asked for. 😕',
    fileNotSent: 'Sorry! I could not send the file that you asked for. 😕',
  },
  es: {
    fileCaption: '¡Aquí está el archivo que pediste! 😊',
    fileNotFound: '¡Disculpa! No encontré el archivo que pediste. 😕',
    fileNotSent: '¡Disculpa! No pude enviar el archivo que pediste. 😕',
  },
})
