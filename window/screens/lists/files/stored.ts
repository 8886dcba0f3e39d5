import { useEffect, useState } from 'react'
import { channels } from '../../../../shared/channels.ts'
import { useDashboard } from '../../../dashboard/index.ts'
import { ask } from '../../../shell.ts'
import type { FileEntry } from './entries.ts'

/** Tells of an entry whether its file is missing: settings that were copied from another account name that one's files. */
export function useMissingFiles(entries: FileEntry[]): (entry: FileEntry) => boolean {
  const selected = useDashboard(state => state.selectedInstance)
  // An older answer knows nothing of a file that has just been added.
  const question = [selected, ...entries.map(({ file }) => file)].join('\n')
  const [answer, setAnswer] = useState<{ question: string; files: string[] }>()
  useEffect(() => {
    const [account = ''] = question.split('\n')
    ask(channels.GET_ARQUIVOS, channels.GET_ARQUIVOS, account).then(
      ([files]) => setAnswer({ question, files }),
      () => {},
    )
  }, [question])
  return ({ file }) => answer?.question === question && !answer.files.includes(file)
}
