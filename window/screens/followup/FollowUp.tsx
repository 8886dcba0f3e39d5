/*
 * Lays out the page for follow-ups: a heading with a button that shows the screen 'followup-2',
 * then the switch for FOLLOW_UP, then the writer, the messages and the keywords. Those three
 * sections get no props; each reads the settings it needs by itself, so their order here is only
 * the order on the page.
 */
import { Button, Title } from '@mantine/core'
import { IconUsersGroup } from '@tabler/icons-react'
import { showScreen } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch } from '../../ui/fields/index.ts'
import classes from './FollowUp.module.css'
import { Keywords } from './Keywords.tsx'
import { Messages } from './Messages.tsx'
import { Writer } from './Writer.tsx'

/** How the assistant reminds customers who have gone silent. */
export default function FollowUp() {
  const translate = useTranslate()
  return (
    <div className={classes.followUp}>
      <header className={classes.header}>
        <Title order={1} size="h2">
          {translate('followUpT.followUpAI')}
        </Title>
        <Button variant="default" leftSection={<IconUsersGroup size={18} />} onClick={() => showScreen('followup-2')}>
          {translate('followUpT.gestaoClientesFollowUp')}
        </Button>
      </header>
      <FeatureSwitch setting="FOLLOW_UP" />
      <Writer />
      <Messages />
      <Keywords />
    </div>
  )
}
