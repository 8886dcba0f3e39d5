import { withCountry } from './phone-numbers.ts'

/** Longer texts are no telephones, whatever digits they hold. */
const MOST_LETTERS = 100

const plain = (text: string): string => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()

/** What has as many digits as a telephone: a CPF has eleven, like a mobile number. */
const otherThings =
  /\b(cpf|cnpj|rg|ie|doc\w*|data|nasc\w*|valor|total|preco|pedido|nota|nfe?|cod\w*|id|sku|ean|cep|cartao|conta|date|amount|price|order|account|fecha|importe|precio|cuenta)\b/

/** The CPF, with or without its points, a date and an amount are known by their signs. */
const otherSigns = /^\d{3}\.?\d{3}\.?\d{3}-\d{2}$|\d{4}-\d{2}-\d{2}|^\d{1,3}(\.\d{3})+$/

/** What parts several telephones of one customer; Google's contacts have three colons between them. */
const severalIn = /[/;|\n]|:::/

/** A telephone as somebody has written it, perhaps with a name before or behind it; nothing where a text holds none. */
export function telephoneIn(text: string): string | undefined {
  if (text.length > MOST_LETTERS) return undefined
  for (const part of text.split(severalIn)) {
    const [, label = '', written = ''] = /^([\p{L}\s.:(-]*?)(\+?\(?\+?\d[\d\s().-]*)[^\d$%,]*$/u.exec(part.trim()) ?? []
    const number = written.replace(/\D+$/, '')
    if (withCountry(number) && !otherSigns.test(number) && !otherThings.test(plain(label))) return number
  }
  return undefined
}

/** A slash stands in dates as well. */
const betweenEntries = /[\n\t,;|]|\/(?=\s*[+(]*\d[\d\s().-]{7})/

/** All telephones in what somebody has typed or pasted, as they are written there, and what stands there besides. */
export function telephonesTyped(text: string): { telephones: string[]; others: string[] } {
  const telephones: string[] = []
  const others: string[] = []
  for (const entry of text.split(betweenEntries).map(entry => entry.trim())) {
    const found = [telephoneIn(entry) ?? sideBySide(entry)].flat()
    if (found.length > 0) telephones.push(...found)
    else if (entry) others.push(entry)
  }
  return { telephones, others }
}

const FEWEST_DIGITS = 10

/** "11 98888-7777 11 97777-6666" is two telephones; nothing where anything else stands between them. */
function sideBySide(text: string): string[] {
  const parts = ['']
  for (const word of text.split(/\s+/)) {
    if (parts.at(-1)!.replace(/\D/g, '').length >= FEWEST_DIGITS) parts.push('')
    parts.push(`${parts.pop()} ${word}`)
  }
  const telephones = parts.flatMap(part => telephoneIn(part) ?? [])
  return telephones.length === parts.length ? telephones : []
}

/** The cells of a table's row, each in its column. */
export type Row = readonly (string | undefined)[]

/**
 * The rows of a sheet that hold anything. Spreadsheet programs keep many telephones as numbers. Whoever made the file
 * numbers its rows: a list of them may be endless and almost empty.
 */
export const rowsOf = (sheet: { '!data'?: { v?: unknown }[][] } = {}): Row[] =>
  Object.values(sheet['!data'] ?? [])
    .map(row => row.map(({ v = '' }) => String(v)))
    .filter(row => row.some(Boolean))

/** What stands above a column of telephones; where there are several, a customer is reached by the first that he has. */
const headings = [/whats|zap|wpp/, /\bcel|movel|mobile|movil/, /tel|fone|phone/, /contat|contact|numero|number/]

const rankOf = (heading: string): number => {
  const text = plain(heading)
  return telephoneIn(heading) || otherThings.test(text) ? -1 : headings.findIndex(words => words.test(text))
}

/** Area code and subscriber as Brazil has them, or a country that somebody has named. */
const isTypical = (number: string): boolean =>
  number.startsWith('+') || /^55[1-9]{2}(9\d{8}|[2-9]\d{7})$/.test(withCountry(number)!)

/** Some sheets begin with a title, or with the shop's name. */
const MOST_ROWS_ABOVE = 10

const topOf = (rows: readonly Row[]): Row =>
  rows.slice(0, MOST_ROWS_ABOVE).find(row => row.some(cell => cell && rankOf(cell) >= 0)) ?? rows[0] ?? []

/** A Brazilian telephone as it is dialled within its town, perhaps with a name. Nobody can be reached by it from elsewhere. */
const withoutArea = /^\D*(9[. ]?)?[2-9]\d{3}[-. ]?\d{4}\D*$/

/** What a table holds in place of a telephone of those customers for whom it has no whole one. */
export function shortTelephonesIn(rows: readonly Row[]): string[] {
  const top = topOf(rows)
  return rows.flatMap(row => {
    const cells = row.map((cell = '', column) => (otherThings.test(plain(top[column] ?? '')) ? '' : cell.trim()))
    return cells.some(telephoneIn) ? [] : (cells.find(cell => withoutArea.test(cell)) ?? [])
  })
}

/** The telephones in a table of customers, as they are written there: those of the column that holds them. */
export function telephonesIn(rows: readonly Row[]): string[] {
  const top = topOf(rows)
  const columns = columnsOf(rows)
  const named = [...columns.keys()].filter(place => rankOf(top[place] ?? '') >= 0)
  if (named.length > 0) {
    const inOrder = named.sort((one, other) => rankOf(top[one]!) - rankOf(top[other]!))
    return firstOfEach(rows, columns, inOrder)
  }
  const possible = [...columns].filter(([place]) => !otherThings.test(plain(top[place] ?? '')))
  const typical = possible.filter(([, numbers]) => countOf(numbers, isTypical) > numbers.size / 2)
  const [fullest] = possible.sort(([, one], [, other]) => other.size - one.size)
  const places = (typical.length > 0 ? typical : fullest ? [fullest] : []).map(([place]) => place)
  // Some lists have several customers in each line, and nothing else.
  const isList = rows.every(row => row.every(cell => !cell || telephoneIn(cell)))
  if (isList) return rows.flatMap((_, row) => places.flatMap(place => columns.get(place)!.get(row) ?? []))
  return firstOfEach(rows, columns, places)
}

/** The telephones of each column, by their rows. */
type Columns = Map<number, Map<number, string>>

function columnsOf(rows: readonly Row[]): Columns {
  const columns: Columns = new Map()
  for (const [place, row] of rows.entries()) {
    row.forEach((cell, column) => {
      const number = cell && telephoneIn(cell)
      if (number) columns.set(column, (columns.get(column) ?? new Map()).set(place, number))
    })
  }
  return columns
}

const countOf = (numbers: Map<number, string>, fits: (number: string) => boolean): number =>
  [...numbers.values()].filter(fits).length

const firstOfEach = (rows: readonly Row[], columns: Columns, places: number[]): string[] =>
  rows.flatMap((_, row) => places.map(place => columns.get(place)!.get(row)).find(Boolean) ?? [])
