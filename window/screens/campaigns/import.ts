import { type Ending, readRows } from '../../ui/numbers/index.ts'
import { readNumbers } from './form.ts'

export const endings: Ending[] = ['.txt', '.csv', '.xls', '.xlsx']

/** The numbers in every cell of a file; fails with what to tell the owner. */
export const importCampaignNumbers = async (file: File): Promise<string[]> =>
  readNumbers((await readRows(file, endings)).flat().join('\n')).numbers
