/** The window's codes, and those of older versions. */
const languages = new Map<string, 'en' | 'es'>([
  ['en', 'en'],
  ['en_us', 'en'],
  ['es', 'es'],
  ['es_es', 'es'],
])

/** The language in which the application speaks to an account's customers, by the account's `LANG`. */
export const shopLanguage = (LANG: string) => languages.get(LANG) ?? 'pt'
