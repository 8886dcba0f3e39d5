import { importedNumber } from '../../../../shared/phone-numbers.ts'
import { telephonesIn, telephonesTyped } from '../../../../shared/telephones.ts'
import { shopsNumber } from '../../../dashboard/index.ts'
import { type Ending, readRows } from '../../../ui/numbers/index.ts'

export const endings: Ending[] = ['.txt', '.xls', '.xlsx']

/** The numbers in a text or a spreadsheet of the owner's; fails with what to tell him. */
export async function readNumbers(file: File): Promise<string[]> {
  const rows = await readRows(file, endings)
  // A line of a text may hold several.
  const telephones = /\.txt$/i.test(file.name) ? rows.flat() : telephonesIn(rows)
  return typedNumbers(telephones.join('\n')).numbers
}

/** The numbers in a text as the lists keep them, and what is none. */
export function typedNumbers(text: string): { numbers: string[]; others: string[] } {
  const { telephones, others } = telephonesTyped(text)
  return { numbers: telephones.flatMap(telephone => importedNumber(telephone, shopsNumber()) ?? []), others }
}
