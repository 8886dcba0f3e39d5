import { join } from 'node:path'
import { told } from '../../shared/told.ts'
import { showSaveDialog } from '../shell/index.ts'
import { homeFolder, replaceFile } from '../storage/index.ts'

/** Puts a workbook where the owner wants it, and gives its path; null when he cancels. */
export async function saveWorkbook(content: Buffer, proposedName: string): Promise<string | null> {
  const path = await showSaveDialog({
    title: told.saveWorkbook,
    defaultPath: join(homeFolder(), 'Downloads', proposedName),
    filters: [
      { name: told.workbooks, extensions: ['xlsx'] },
      { name: told.allFiles, extensions: ['*'] },
    ],
  })
  if (!path) return null
  replaceFile(path, content)
  return path
}
