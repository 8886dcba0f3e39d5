import { shortTelephonesIn, telephonesIn } from '../../../shared/telephones.ts'
import { type Ending, type NumbersFound, readRows } from '../../ui/numbers/index.ts'
import { readNumbers } from './form.ts'

export const endings: Ending[] = ['.txt', '.csv', '.xls', '.xlsx']

/** The customers' telephones in a file; fails with what to tell the owner. */
export async function importCampaignNumbers(file: File): Promise<NumbersFound> {
  const rows = await readRows(file, endings)
  return { numbers: readNumbers(telephonesIn(rows).join('\n')).numbers, others: shortTelephonesIn(rows) }
}
