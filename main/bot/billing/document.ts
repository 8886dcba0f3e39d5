const between = '[\\s./-]*'
const grouped = (...lengths: number[]) => lengths.map(length => `\\d{${length}}`).join(between)

/** A CPF, a CNPJ, or a CNPJ with letters, which has no blanks: words around a number would pass for its groups. */
const forms = [
  grouped(3, 3, 3, 2),
  grouped(2, 3, 3, 4, 2),
  '[a-z\\d]{2}\\.?[a-z\\d]{3}\\.?[a-z\\d]{3}/?[a-z\\d]{4}-?\\d{2}',
]
const document = new RegExp(`(?<![\\p{L}\\d])(?:${forms.join('|')})(?![\\p{L}\\d])`, 'giu')

/** A document in the form in which the billing service keeps it. */
export const bare = (document: string): string => document.replace(/[\s./-]/g, '').toUpperCase()

/** A number as long as a document, which may yet be none. */
export const hasLongNumber = (text: string): boolean => /\d([\s./-]*\d){8}/.test(text)

/** The CPF or CNPJ in what a customer says or shows; nothing where it could be one of several. */
export function documentIn(text: string): string | undefined {
  const whole = bare(text)
  if (/^(\d{11}|\d{14})$/.test(whole)) return whole
  // "cpf12345678909" would have the form of a CNPJ with letters.
  const found = text.replace(/(?<!\p{L})(cpf|cnpj)/giu, ' ').match(document) ?? []
  const documents = new Set(found.map(bare))
  return documents.size === 1 ? [...documents][0] : undefined
}
