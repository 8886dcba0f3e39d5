import { Button, Text, TextInput } from '@mantine/core'
import { IconKey } from '@tabler/icons-react'
import { useState } from 'react'
import type { Feed } from '../../../shared/feeds.ts'
import { useDashboard, useFeedToken } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { CopyButton } from '../CopyButton.tsx'
import { refuse, toast } from '../toast.ts'
import classes from './feeds.module.css'

interface Props {
  feed: Feed
  label: string
  texts: Record<'checking' | 'invitation' | 'create' | 'copy', string>
  onCreate?: (token: string, instanceId: string) => void
}

/** Shows the token with which another system reaches customers; where there is none, the owner has one made. */
export function TokenField({ feed, label, texts, onCreate }: Props) {
  const translate = useTranslate()
  const { token, create } = useFeedToken(feed)
  const [isCreating, setCreating] = useState(false)

  async function make() {
    const { selectedInstance } = useDashboard.getState()
    setCreating(true)
    try {
      const created = await create()
      if (!created) return refuse(translate('feeds.tokenExists'))
      onCreate?.(created, selectedInstance)
      toast.success(translate('feeds.tokenMade'))
    } catch (error) {
      console.error('Erro ao gerar token:', error)
      toast.error(translate('feeds.tokenFailed'))
    } finally {
      setCreating(false)
    }
  }

  if (token === undefined) return <Text c="dark.1">{texts.checking}</Text>
  if (token === null) {
    return (
      <div className={classes.invitation}>
        <Text>{texts.invitation}</Text>
        <Button leftSection={<IconKey size={18} />} loading={isCreating} onClick={make}>
          {texts.create}
        </Button>
      </div>
    )
  }
  return (
    <div className={classes.token}>
      <TextInput label={label} readOnly value={token} />
      <CopyButton text={token} notice={translate('feeds.tokenCopied')}>
        {texts.copy}
      </CopyButton>
    </div>
  )
}
