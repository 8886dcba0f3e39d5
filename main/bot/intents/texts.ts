import { byLanguage } from '../util/index.ts'

/** The labels under which a notice names its customer. */
export const textsOf = byLanguage({
  pt: { number: 'Número do cliente', name: 'Nome do cliente' },
  en: { number: 'Customer’s number', name: 'Customer’s name' },
  es: { number: 'Número del cliente', name: 'Nombre del cliente' },
})
