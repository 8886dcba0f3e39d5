import type { NumberFamily } from '../families.ts'
import { ListHeader } from '../ListHeader.tsx'
import classes from '../lists.module.css'
import { NewNumber } from './NewNumber.tsx'
import { NumberImport } from './NumberImport.tsx'
import { Numbers } from './Numbers.tsx'

/** Lists of telephone numbers, and how numbers come into them. */
export const NumberLists = ({ family }: { family: NumberFamily }) => (
  <>
    <ListHeader family={family} />
    <div className={classes.columns}>
      <div className={classes.column}>
        <NewNumber family={family} />
        <NumberImport family={family} />
      </div>
      <Numbers family={family} />
    </div>
  </>
)
