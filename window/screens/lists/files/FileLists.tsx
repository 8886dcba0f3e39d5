import { fileLists } from '../families.ts'
import { ListHeader } from '../ListHeader.tsx'
import classes from '../lists.module.css'
import { Files } from './Files.tsx'
import { NewFile } from './NewFile.tsx'

/** Files that the assistant sends to whoever asks for them. */
export default () => (
  <>
    <ListHeader family={fileLists} />
    <div className={classes.column}>
      <NewFile />
      <Files />
    </div>
  </>
)
