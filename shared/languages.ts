/** By the window's codes and by those of older versions. */
const languages = new Map<string, 'en' | 'es'>([
  ['en', 'en'],
  ['en_us', 'en'],
  ['es', 'es'],
  ['es_es', 'es'],
])

/** In which of its languages the application speaks to the customers of an account, by the account's `LANG`. */
export const shopLanguage = (LANG: string) => languages.get(LANG) ?? 'pt'
