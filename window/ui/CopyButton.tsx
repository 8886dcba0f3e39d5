import { Button } from '@mantine/core'
import { IconCopy } from '@tabler/icons-react'
import type { ReactNode } from 'react'
import { toast } from './toast.ts'

interface Props {
  text: string
  /** What the owner is told when the clipboard holds the text. */
  notice: string
  children: ReactNode
}

export function CopyButton({ text, notice, children }: Props) {
  async function copy() {
    await navigator.clipboard.writeText(text)
    toast.success(notice)
  }
  return (
    <Button variant="default" leftSection={<IconCopy size={18} />} onClick={copy}>
      {children}
    </Button>
  )
}
