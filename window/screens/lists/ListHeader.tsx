import { Title } from '@mantine/core'
import type { FileList, NumberList } from '../../../shared/settings.ts'
import { useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch } from '../../ui/fields/index.ts'
import type { ListFamily } from './families.ts'
import { ListChoice } from './ListChoice.tsx'
import classes from './lists.module.css'

/** What the lists are for, whether they count, and which one. */
export function ListHeader({ family }: { family: ListFamily }) {
  const translate = useTranslate()
  const isFilled = useSettings(settings => settings[family.lists].some(hasEntries))
  return (
    <header className={classes.header}>
      <Title order={1} size="h2">
        {translate(family.title)}
      </Title>
      <FeatureSwitch setting={family.feature} off={isFilled && 'lists.off'} />
      <ListChoice family={family} />
    </header>
  )
}

const hasEntries = (list: NumberList | FileList): boolean =>
  ('numeros' in list ? list.numeros : list.arquivos).length > 0
