import { byLanguage } from '../util/index.ts'

/** What stands in a notice for a customer who has given himself no name, or who hides his number. */
export const textsOf = byLanguage({
  pt: { unnamed: 'não informado', hidden: 'oculto' },
  en: { unnamed: 'unknown', hidden: 'hidden' },
  es: { unnamed: 'no indicado', hidden: 'oculto' },
})
