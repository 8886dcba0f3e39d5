import { type CellObject, type DenseWorkSheet, read as readWorkbook } from '@e965/xlsx'
import type { FileReader } from '../../util/index.ts'

/** The rows of a workbook's first sheet, as it shows them. Runs in a process of its own. */
const read: FileReader<string> = file => {
  const { SheetNames, Sheets } = readWorkbook(file, { dense: true, sheets: 0, dateNF: 'dd/mm/yyyy' })
  // The file numbers its own rows: a list of them may be endless and almost empty.
  const rows = Object.values((Sheets[SheetNames[0]!] as DenseWorkSheet | undefined)?.['!data'] ?? [])
  return rows.map(row => Array.from(row, textOf).join(' | ')).join('\n')
}

/** Shown the English way, 1250 is "1,250": in a Portuguese price list a model takes that for one and a quarter. */
function textOf(cell?: CellObject): CellObject['v'] {
  const text = cell?.w ?? cell?.v ?? ''
  return cell?.t === 'n' ? String(text).replace(/(?<=\d),(?=\d{3})/g, '') : text
}

export default read
