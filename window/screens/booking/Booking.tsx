import { Button, Title } from '@mantine/core'
import { IconBell } from '@tabler/icons-react'
import { showScreen, useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch } from '../../ui/fields/index.ts'
import classes from './booking.module.css'
import { ClientDetails } from './ClientDetails.tsx'
import { Rules } from './Rules.tsx'
import { Source } from './Source.tsx'
import { Week } from './Week.tsx'

/** How customers book: in which calendar, when the shop is open, and what they are asked. */
export default function Booking() {
  const translate = useTranslate()
  const isGoogle = useSettings(({ TIPO_CALENDARIO }) => TIPO_CALENDARIO !== 'tavrel')
  return (
    <div className={classes.booking}>
      <header>
        <Title order={1} size="h2" mb="sm">
          {translate('app.agendamento')}
        </Title>
        <FeatureSwitch setting="AGENDAMENTO_FLAG" />
      </header>
      <Source isGoogle={isGoogle} />
      {!isGoogle && (
        <Button
          variant="default"
          leftSection={<IconBell size={18} />}
          onClick={() => showScreen('notificacoes-tavrel')}
        >
          {translate('tavrelNotifications.titulo')}
        </Button>
      )}
      {isGoogle && <Week />}
      <div className={classes.columns}>
        <Rules isGoogle={isGoogle} />
        <ClientDetails />
      </div>
    </div>
  )
}
