import { telephonesIn } from '../../../shared/telephones.ts'
import { type Ending, readRows } from '../../ui/numbers/index.ts'
import { readNumbers } from './form.ts'

export const endings: Ending[] = ['.txt', '.csv', '.xls', '.xlsx']

/** The customers' telephones in a file; fails with what to tell the owner. */
export const importCampaignNumbers = async (file: File): Promise<string[]> =>
  readNumbers(telephonesIn(await readRows(file, endings)).join('\n')).numbers
