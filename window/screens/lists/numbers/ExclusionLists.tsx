import { exclusionLists } from '../families.ts'
import { NumberLists } from './NumberLists.tsx'

/** Whom the assistant leaves alone. */
export default () => <NumberLists family={exclusionLists} />
