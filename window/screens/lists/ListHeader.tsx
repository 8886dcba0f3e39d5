import { Title } from '@mantine/core'
import type { FileList, NumberList } from '../../../shared/settings.ts'
import { useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingSwitch } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import type { ListFamily } from './families.ts'
import { ListChoice } from './ListChoice.tsx'
import classes from './lists.module.css'

/** What the lists are for, whether they count, and which one. */
export function ListHeader({ family }: { family: ListFamily }) {
  const translate = useTranslate()
  const isIdle = useSettings(
    settings => settings[family.feature] !== 'habilitada' && settings[family.lists].some(hasEntries),
  )
  return (
    <header className={classes.header}>
      <Title order={1} size="h2">
        {translate(family.title)}
      </Title>
      <SettingSwitch
        setting={family.feature}
        label={translate(`features.${family.feature}`)}
        description={isIdle && <Missing>{translate('lists.off')}</Missing>}
      />
      <ListChoice family={family} />
    </header>
  )
}

const hasEntries = (list: NumberList | FileList): boolean =>
  ('numeros' in list ? list.numeros : list.arquivos).length > 0
