import { type DenseWorkSheet, read } from '@e965/xlsx'

/** The filled cells of each row of a workbook's first sheet; rows without any are left out. */
export function filledCells(workbook: ArrayBuffer): string[][] {
  const { SheetNames, Sheets } = read(workbook, { dense: true, sheets: 0, cellFormula: false, cellHTML: false })
  const rows = (Sheets[SheetNames[0]!] as DenseWorkSheet | undefined)?.['!data'] ?? []
  const filled = rows.map(row => (row ?? []).filter(cell => cell?.v !== undefined && cell.v !== ''))
  return filled.filter(row => row.length > 0).map(row => row.map(({ v }) => String(v)))
}
