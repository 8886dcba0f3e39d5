import { namesCountry, telephoneOf, telephonesIn } from '../../../../shared/telephones.ts'
import { type Ending, numbersTyped, readRows } from '../../../ui/numbers/index.ts'

export const endings: Ending[] = ['.txt', '.xls', '.xlsx']

/** The numbers in a text or a spreadsheet of the owner's; fails with what to tell him. */
export async function readNumbers(file: File): Promise<string[]> {
  const rows = await readRows(file, endings)
  // A line of a text may hold several.
  const telephones = /\.txt$/i.test(file.name) ? rows.flat() : telephonesIn(rows)
  return numbersForList(telephones.join('\n')).numbers
}

/** The numbers in a text, and what is none. */
export const numbersForList = (text: string) => numbersTyped(text, listed)

/** A number as the lists keep it, with a plus sign where it came with its country. */
function listed(text: string): string | undefined {
  const number = telephoneOf(text)
  return number && namesCountry(text) ? `+${number}` : number
}
