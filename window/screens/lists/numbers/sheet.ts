import { type DenseWorkSheet, read } from '@e965/xlsx'

/** The first filled cell of each row of a workbook's first sheet, below the row with the headings. */
export function firstCells(workbook: ArrayBuffer): string[] {
  const { SheetNames, Sheets } = read(workbook, { dense: true, sheets: 0, cellFormula: false, cellHTML: false })
  const rows = (Sheets[SheetNames[0]!] as DenseWorkSheet | undefined)?.['!data'] ?? []
  const cells = rows.flatMap(row => row?.find(cell => cell?.v !== undefined && cell.v !== '') ?? [])
  return cells.slice(1).map(({ v }) => String(v))
}
