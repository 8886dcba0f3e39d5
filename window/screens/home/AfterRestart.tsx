import { Button, Text } from '@mantine/core'
import { FIRST_INSTANCE } from '../../../shared/instances.ts'
import { changeSettings, saveSettingsDraft, useDashboard, useSavedSettings, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import classes from './Connection.module.css'

/** Tells an owner whose customers are answered today that nobody will be after a restart, until he has saved that somebody is. */
export function AfterRestart() {
  const translate = useTranslate()
  const isChosen = useSetting('AUTO_CONNECT_WHATSAPP')
  const connectsItself = useSavedSettings(saved => saved.AUTO_CONNECT_WHATSAPP) ?? true
  // Its settings count for all accounts.
  const isFirst = useDashboard(state => state.selectedInstance === FIRST_INSTANCE)
  if (connectsItself || !isFirst) return null
  return (
    <div className={classes.restart}>
      <Text size="sm" c="dark.1">
        {translate('answering.restart')}
      </Text>
      <Button
        variant="default"
        size="xs"
        onClick={() => (isChosen ? saveSettingsDraft() : changeSettings({ AUTO_CONNECT_WHATSAPP: true }))}
      >
        {translate(isChosen ? 'steps.unsaved' : 'answering.reconnect')}
      </Button>
    </div>
  )
}
