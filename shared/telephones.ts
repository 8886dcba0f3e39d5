/** Area code and number, without the country's code; those of mobile telephones begin with a 9. */
const brazilian = /^\d\d9?\d{8}$/

/** Whether a telephone begins with a country's code, as people write it. */
export const namesCountry = (text: string): boolean => /\+|^\D*00/.test(text)

/** "1)" or "1. " before a whole telephone. */
const numbering = /^\s*\d+(\)|\.\s)(?=(\D*\d){10})/

/**
 * The telephone in a text, as WhatsApp knows it: digits with the country's code, of which only Brazil's may be left
 * out. Nothing where there is none.
 */
export function telephoneOf(text: string): string | undefined {
  const entry = text.replace(numbering, '')
  // Zeros in front, also behind Brazil's code, are dialled, but no part of it.
  const [telephone = ''] = /[1-9].*\d/s.exec(entry) ?? []
  const digits = telephone.replace(/\D/g, '').replace(/^550+/, '55')
  // Digits behind a letter, or behind a slash after a whole number, are an extension or a second one.
  if (/\p{L}|(\d\D*){8}\//u.test(telephone) || !/^\d{10,15}$/.test(digits)) return undefined
  return brazilian.test(digits) && !namesCountry(entry) ? `55${digits}` : digits
}

/** The cells of a table's row, each in its column. */
export type Row = readonly string[]

/**
 * The rows of a sheet that hold anything. Only those that are there are looked at: a file may number its rows as it
 * likes.
 */
export const rowsOf = (sheet: { '!data'?: ({ v?: unknown } | undefined)[][] } = {}): Row[] =>
  Object.values(sheet['!data'] ?? [])
    .map(row => Array.from(row, cell => String(cell?.v ?? '').trim()))
    .filter(row => row.some(Boolean))

const heading = /tel|fone|phone|cel|m[oó]vil|mobile|whats|zap/i

/** A heading that begins so is one of numbers as long as telephones. */
const otherHeading = /^(cpf|cnpj|c[oó]digo|barras)/i

/** The telephones in a table, as they stand there: of the column that is headed so, or else of the fullest one. */
export const telephonesIn = (rows: readonly Row[]): string[] => telephoneColumn(rows).telephones

/** Whether a table is a list of contacts: an order may hold a telephone too, or bar codes that are as long. */
export function isContactList(rows: readonly Row[]): boolean {
  const { telephones, isOfTelephones } = telephoneColumn(rows)
  return isOfTelephones && telephones.length > rows.length / 2
}

function telephoneColumn(rows: readonly Row[]): { telephones: string[]; isOfTelephones: boolean } {
  // A list may have several in each line, and nothing else: it needs no heading.
  const all = rows.flat().filter(Boolean)
  if (all.every(telephoneOf)) return { telephones: all, isOfTelephones: true }
  const columns: string[][] = []
  for (const row of rows) {
    row.forEach((cell, place) => {
      columns[place] ??= []
      columns[place].push(cell)
    })
  }
  // The last of two columns that are equally full counts: a CPF, which has eleven digits too, stands before the
  // telephone.
  const ranked = columns
    .reverse()
    .map(cells => {
      const isOfTelephones = cells.some(cell => heading.test(cell))
      const isOfOthers = !isOfTelephones && cells.some(cell => otherHeading.test(cell))
      return { telephones: isOfOthers ? [] : cells.filter(telephoneOf), isOfTelephones }
    })
    .sort((one, other) => other.telephones.length - one.telephones.length)
  return ranked.find(({ telephones, isOfTelephones }) => isOfTelephones && telephones.length > 0) ?? ranked[0]!
}
