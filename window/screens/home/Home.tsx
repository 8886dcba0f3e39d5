import { Text } from '@mantine/core'
import { useTranslate } from '../../i18n/index.ts'
import { Assistant } from './Assistant.tsx'
import { Connection } from './Connection.tsx'
import { Features } from './Features.tsx'
import classes from './Home.module.css'
import { Replies } from './Replies.tsx'

export default function Home() {
  const translate = useTranslate()
  return (
    <div className={classes.home}>
      <Connection />
      <Text className={classes.notice} size="sm" c="dimmed">
        {translate('inicioT.alertPrincipal')}
      </Text>
      <Assistant />
      <div className={classes.columns}>
        <Features />
        <Replies />
      </div>
    </div>
  )
}
