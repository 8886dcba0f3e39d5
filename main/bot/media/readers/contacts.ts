import { type DenseWorkSheet, read as readWorkbook } from '@e965/xlsx'
import { rowsOf, telephonesIn } from '../../../../shared/telephones.ts'
import type { FileReader } from '../../util/index.ts'

/** The telephones in a workbook's first sheet. Runs in a process of its own. */
const read: FileReader<string[]> = file => {
  const { SheetNames, Sheets } = readWorkbook(file, { dense: true, sheets: 0 })
  return telephonesIn(rowsOf(Sheets[SheetNames[0]!] as DenseWorkSheet | undefined))
}

export default read
