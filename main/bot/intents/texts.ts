import { byLanguage } from '../util/index.ts'

/** How a notice says whom it is about. */
export const textsOf = byLanguage({
  pt: { number: 'Número do cliente', name: 'Nome do cliente' },
  en: { number: 'Customer’s number', name: 'Customer’s name' },
  es: { number: 'Número del cliente', name: 'Nombre del cliente' },
})
