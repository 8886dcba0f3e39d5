import { importedNumber } from '../../../../shared/phone-numbers.ts'
import { shortTelephonesIn, telephonesIn, telephonesTyped } from '../../../../shared/telephones.ts'
import { shopsNumber } from '../../../dashboard/index.ts'
import { type Ending, type NumbersFound, readRows } from '../../../ui/numbers/index.ts'

export const endings: Ending[] = ['.txt', '.xls', '.xlsx']

/** The numbers in a text or a spreadsheet of the owner's; fails with what to tell him. */
export async function readNumbers(file: File): Promise<NumbersFound> {
  const rows = await readRows(file, endings)
  // A line of a text may hold several.
  if (/\.txt$/i.test(file.name)) return typedNumbers(rows.flat().join('\n'))
  return { numbers: typedNumbers(telephonesIn(rows).join('\n')).numbers, others: shortTelephonesIn(rows) }
}

/** The numbers in a text as the lists keep them, and what is none. */
export function typedNumbers(text: string): NumbersFound {
  const { telephones, others } = telephonesTyped(text)
  return { numbers: telephones.flatMap(telephone => importedNumber(telephone, shopsNumber()) ?? []), others }
}
