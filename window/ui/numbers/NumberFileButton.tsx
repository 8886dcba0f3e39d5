import { Button, FileButton } from '@mantine/core'
import { IconFileSpreadsheet } from '@tabler/icons-react'
import { useRef, useState } from 'react'
import { translate } from '../../i18n/index.ts'
import { toast } from '../toast.ts'
import type { Ending } from './read.ts'

export interface NumberFile {
  name: string
  numbers: string[]
}

interface Props {
  label: string
  endings: Ending[]
  /** Fails with what to tell the owner. */
  read: (file: File) => Promise<string[]>
  onRead: (file: NumberFile) => void
}

/** Has the owner choose a file with telephone numbers. */
export function NumberFileButton({ label, endings, read, onRead }: Props) {
  const [isReading, setReading] = useState(false)
  const emptyField = useRef<() => void>(null)

  async function choose(chosen: File | null) {
    if (!chosen) return
    setReading(true)
    try {
      onRead({ name: chosen.name, numbers: await read(chosen) })
    } catch (error) {
      toast.error(translate('files.unreadable', { reason: (error as Error).message }))
    }
    setReading(false)
    // The same file can be chosen once more.
    emptyField.current?.()
  }

  return (
    <FileButton accept={endings.join()} onChange={choose} resetRef={emptyField}>
      {button => (
        <Button {...button} variant="default" loading={isReading} leftSection={<IconFileSpreadsheet size={18} />}>
          {label}
        </Button>
      )}
    </FileButton>
  )
}
