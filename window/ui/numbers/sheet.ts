import { type DenseWorkSheet, read } from '@e965/xlsx'
import { type Row, rowsOf } from '../../../shared/telephones.ts'

/** The rows of a workbook's first sheet; those without a filled cell are left out. */
export function rowsIn(workbook: ArrayBuffer): Row[] {
  const { SheetNames, Sheets } = read(workbook, { dense: true, sheets: 0, cellFormula: false, cellHTML: false })
  return rowsOf(Sheets[SheetNames[0]!] as DenseWorkSheet | undefined)
}
