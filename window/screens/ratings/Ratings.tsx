import { Title } from '@mantine/core'
import { useAccountData, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingSwitch } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { Grades } from './Grades.tsx'
import { History } from './History.tsx'
import { Reasons } from './Reasons.tsx'
import classes from './ratings.module.css'
import { Survey } from './Survey.tsx'
import type { Ratings as RatingList } from './summary.ts'

const none: RatingList = []

/** How customers feel and why; below it, what they are asked. */
export default function Ratings() {
  const translate = useTranslate()
  const isOn = useSetting('ANALYTICS_HABILITADO') === true
  const ratings = useAccountData('load-avaliacoes', 'load-avaliacoes-reply') ?? none
  return (
    <div className={classes.ratings}>
      <header>
        <Title order={1} size="h2" mb="sm">
          {translate('analyticsInsights.titulo')}
        </Title>
        <SettingSwitch
          setting="ANALYTICS_HABILITADO"
          label={translate('features.ANALYTICS_HABILITADO')}
          description={!isOn && <Missing>{translate('ratings.off')}</Missing>}
        />
      </header>
      <div className={classes.columns}>
        <Grades ratings={ratings} />
        <Reasons ratings={ratings} />
      </div>
      <History ratings={ratings} />
      <Survey />
    </div>
  )
}
