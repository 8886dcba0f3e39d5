import { telephoneOf, telephonesIn } from '../../../shared/telephones.ts'
import { type Ending, readRows } from '../../ui/numbers/index.ts'

export const endings: Ending[] = ['.txt', '.csv', '.xls', '.xlsx']

/** The customers' telephones in a file, each with its country; fails with what to tell the owner. */
export async function importCampaignNumbers(file: File): Promise<string[]> {
  const telephones = telephonesIn(await readRows(file, endings))
  return [...new Set(telephones.map(telephone => `+${telephoneOf(telephone)}`))]
}
