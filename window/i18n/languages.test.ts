import { expect, test } from 'vitest'
import { languages } from './languages.ts'
import { ptBr, type TranslationTable } from './pt-br.ts'

/** Every key with the placeholders of its text. */
const placeholders = (table: TranslationTable) =>
  Object.entries(table).flatMap(([group, texts]) =>
    Object.entries(texts).map(([key, text]) => [`${group}.${key}`, text.trim() && (text.match(/{{\w+}}/g) ?? [])]),
  )

test.each(languages)('$name has every text, with the same placeholders', async ({ load }) => {
  expect(placeholders(await load())).toEqual(placeholders(ptBr))
})
