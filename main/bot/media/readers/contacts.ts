import { type DenseWorkSheet, read as readWorkbook } from '@e965/xlsx'
import { isContactList, rowsOf, telephonesIn } from '../../../../shared/telephones.ts'
import type { FileReader } from '../../util/index.ts'

export interface Contacts {
  /** As they are written there. */
  telephones: string[]
  /** The sheet is a list of them, and no order that holds some. */
  isList: boolean
}

/** The telephones in a workbook's first sheet. Runs in a process of its own. */
const read: FileReader<Contacts> = file => {
  const { SheetNames, Sheets } = readWorkbook(file, { dense: true, sheets: 0 })
  const rows = rowsOf(Sheets[SheetNames[0]!] as DenseWorkSheet | undefined)
  return { telephones: telephonesIn(rows), isList: isContactList(rows) }
}

export default read
