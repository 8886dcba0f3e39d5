import type { Row } from '../../../shared/telephones.ts'
import { formatChoice, translate } from '../../i18n/index.ts'

const linesOf = async (file: File): Promise<string[]> => (await file.text()).split('\n')

/** What makes rows of cells of each kind of file. */
const readers = {
  '.txt': async (file: File) => (await linesOf(file)).map(line => [line]),
  '.csv': async (file: File) => csvRows(await file.text()),
  '.xls': sheetOf,
  '.xlsx': sheetOf,
}

/** Cells in quotation marks may hold what else separates them. Spreadsheets in Portuguese put semicolons between them. */
function csvRows(text: string): string[][] {
  const [top = ''] = text.split('\n', 1)
  const separator = [';', '\t'].find(one => top.includes(one)) ?? ','
  const cells = new RegExp(`(?:"((?:[^"]|"")*)"|([^${separator}\\n]*?))(${separator}|\\r?\\n|$)`, 'g')
  const rows: string[][] = [[]]
  for (const [, quoted, plain = '', end] of text.matchAll(cells)) {
    rows.at(-1)!.push(quoted ?? plain)
    if (end !== separator) rows.push([])
  }
  return rows
}

export type Ending = keyof typeof readers

/** The cells of a file, row by row; a text has one in each line. Fails with what to tell the owner. */
export async function readRows(file: File, endings: Ending[]): Promise<Row[]> {
  const ending = endings.find(each => file.name.toLowerCase().endsWith(each))
  if (!ending) throw new Error(translate('files.otherKind', { kinds: formatChoice(endings.map(nameOf)) }))
  return readers[ending](file).catch(() => {
    throw new Error(translate('files.damaged', { kind: ending.startsWith('.xls') ? 'Excel' : nameOf(ending) }))
  })
}

const nameOf = (ending: Ending): string => ending.slice(1).toUpperCase()

/** In a thread of its own: a large spreadsheet takes seconds. */
async function sheetOf(file: File): Promise<Row[]> {
  const bytes = await file.arrayBuffer()
  const reader = new Worker(new URL('./sheet-reader.ts', import.meta.url), { type: 'module' })
  try {
    return await new Promise((resolve, reject) => {
      reader.onmessage = ({ data }) => resolve(data)
      reader.onerror = reject
      reader.postMessage(bytes, [bytes])
    })
  } finally {
    reader.terminate()
  }
}
