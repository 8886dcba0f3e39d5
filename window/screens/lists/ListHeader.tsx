import { Title } from '@mantine/core'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch } from '../../ui/fields/index.ts'
import type { ListFamily } from './families.ts'
import { ListChoice } from './ListChoice.tsx'
import classes from './lists.module.css'

/** What the lists are for, whether they count, and which one. */
export function ListHeader({ family }: { family: ListFamily }) {
  const translate = useTranslate()
  return (
    <header className={classes.header}>
      <Title order={1} size="h2">
        {translate(family.title)}
      </Title>
      <FeatureSwitch setting={family.feature} />
      <ListChoice family={family} />
    </header>
  )
}
