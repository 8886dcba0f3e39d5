import { type DenseWorkSheet, read as readWorkbook } from '@e965/xlsx'
import type { FileReader } from '../../util/index.ts'

/** The rows of a workbook's first sheet, as it shows them. Runs in a process of its own. */
const read: FileReader<string> = file => {
  const { SheetNames, Sheets } = readWorkbook(file, { dense: true, sheets: 0, dateNF: 'dd/mm/yyyy' })
  // Whoever made the file numbers its rows: a list of them may be endless and almost empty.
  const rows = Object.values((Sheets[SheetNames[0]!] as DenseWorkSheet | undefined)?.['!data'] ?? [])
  return rows.map(row => Array.from(row, cell => cell?.w ?? cell?.v ?? '').join(' | ')).join('\n')
}

export default read
