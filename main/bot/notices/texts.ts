import { byLanguage } from '../util/index.ts'

/** These stand in for the name of a customer who has none, and for a number that is hidden. */
export const textsOf = byLanguage({
  pt: { unnamed: 'não informado', hidden: 'oculto' },
  en: { unnamed: 'unknown', hidden: 'hidden' },
  es: { unnamed: 'no indicado', hidden: 'oculto' },
})
