import { useTranslate } from '../../../i18n/index.ts'
import { toast } from '../../../ui/toast.ts'
import { fileLists } from '../families.ts'
import { ListHeader } from '../ListHeader.tsx'
import classes from '../lists.module.css'
import { Files } from './Files.tsx'
import { NewFile } from './NewFile.tsx'

/** Files that the assistant sends to whoever asks for them. */
export default function FileLists() {
  const translate = useTranslate()
  return (
    <>
      <ListHeader family={fileLists} onAdded={name => toast.info(translate('lists.added', { name }))} />
      <div className={classes.column}>
        <NewFile />
        <Files />
      </div>
    </>
  )
}
