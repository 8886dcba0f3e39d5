import { getDocumentProxy } from 'unpdf'
import type { FileReader } from '../../util/index.ts'

/** The words of a PDF. Runs in a process of its own. */
const read: FileReader<string> = async (file, tell) => {
  const document = await getDocumentProxy(new Uint8Array(file))
  const pages: string[] = []
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number)
    const { items } = await page.getTextContent()
    pages.push(items.map(item => ('str' in item ? item.str + (item.hasEOL ? '\n' : '') : '')).join(''))
    page.cleanup()
    tell(number / document.numPages)
  }
  return pages.join('\n')
}

export default read
