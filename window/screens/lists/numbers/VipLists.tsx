import { vipLists } from '../families.ts'
import { NumberLists } from './NumberLists.tsx'

/** Whom alone the assistant answers. */
export default () => <NumberLists family={vipLists} />
