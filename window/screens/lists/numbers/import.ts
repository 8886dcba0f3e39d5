import { importedNumber } from '../../../../shared/phone-numbers.ts'
import type { Row } from '../../../../shared/telephones.ts'
import { type Ending, readRows } from '../../../ui/numbers/index.ts'

export const endings: Ending[] = ['.txt', '.xls', '.xlsx']

/** The numbers in a text or a spreadsheet of the owner's; fails with what to tell him. */
export async function readNumbers(file: File): Promise<string[]> {
  const rows = await readRows(file, endings)
  return firstCells(rows, !/\.txt$/i.test(file.name))
    .map(importedNumber)
    .filter(number => number !== undefined)
}

/** A spreadsheet has headings above its numbers. */
export const firstCells = (rows: Row[], hasHeadings: boolean): string[] =>
  rows.slice(hasHeadings ? 1 : 0).flatMap(row => row.find(Boolean) ?? [])
