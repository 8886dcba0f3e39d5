import { Title } from '@mantine/core'
import { useAccountData } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch } from '../../ui/fields/index.ts'
import { Grades } from './Grades.tsx'
import { History } from './History.tsx'
import { Reasons } from './Reasons.tsx'
import classes from './ratings.module.css'
import { Survey } from './Survey.tsx'
import type { Ratings as RatingList } from './summary.ts'

/** How customers feel and why, and what they are asked: that comes first until somebody has answered. */
export default function Ratings() {
  const translate = useTranslate()
  const ratings = useAccountData('load-avaliacoes', 'load-avaliacoes-reply')
  return (
    <div className={classes.ratings}>
      <header>
        <Title order={1} size="h2" mb="sm">
          {translate('analyticsInsights.titulo')}
        </Title>
        <FeatureSwitch setting="ANALYTICS_HABILITADO" />
      </header>
      {ratings?.length === 0 && <Survey />}
      {ratings && <Figures ratings={ratings} />}
      {ratings && ratings.length > 0 && <Survey />}
    </div>
  )
}

function Figures({ ratings }: { ratings: RatingList }) {
  return (
    <>
      <div className={classes.columns}>
        <Grades ratings={ratings} />
        <Reasons ratings={ratings} />
      </div>
      <History ratings={ratings} />
    </>
  )
}
