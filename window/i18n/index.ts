import { create } from 'zustand'
import { ptBr, type TranslationTable } from './pt-br.ts'

export type TextKey = {
  [N in keyof TranslationTable]: `${N}.${keyof TranslationTable[N] & string}`
}[keyof TranslationTable]

/** The texts of one language by their keys, such as "app.inicio". */
const textsOf = (table: TranslationTable) =>
  new Map(
    Object.entries(table).flatMap(([group, texts]) =>
      Object.entries(texts).map(([key, text]) => [`${group}.${key}`, text] as const),
    ),
  )

const FIRST_LANGUAGE = 'pt_br'
const languages = new Map([[FIRST_LANGUAGE, textsOf(ptBr)]])

const useLanguage = create(() => FIRST_LANGUAGE)

/** Switches every text on display; a code without a table, as old settings hold, means the first language. */
export function setInterfaceLanguage(code: string): void {
  useLanguage.setState(languages.has(code) ? code : FIRST_LANGUAGE, true)
}

/** The text of a key in the current language; a word that is no key comes back as it is. */
export function translate(keyText: TextKey, values: Record<string, string | number> = {}): string {
  const text = languages.get(useLanguage.getState())?.get(keyText) ?? keyText
  return text.replace(/{{(\w+)}}/g, (placeholder, name) => String(values[name] ?? placeholder))
}

/** `translate` for a component, which is drawn anew when the language changes. */
export function useTranslate(): typeof translate {
  useLanguage()
  return translate
}
