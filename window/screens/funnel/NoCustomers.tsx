import { Button, Text } from '@mantine/core'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { type Filter, foundOnAnyDay } from './customers.ts'
import classes from './Funnel.module.css'

interface Props {
  records: readonly FollowUpRecord[]
  search: string
  onDays: (days: Pick<Filter, 'from' | 'to'>) => void
}

/** In the place of an empty table: says where the customers are. */
export function NoCustomers({ records, search, onDays }: Props) {
  const translate = useTranslate()
  const { count, from, to } = foundOnAnyDay(records, search)
  if (from === undefined || to === undefined) {
    return <Text className={classes.nothing}>{translate(search ? 'funnel.nobodyFound' : 'funnel.nobody')}</Text>
  }
  return (
    <div className={classes.nothing}>
      <Text>{translate('funnel.otherDays', { count: formatNumber(count) })}</Text>
      <Button variant="default" onClick={() => onDays({ from, to })}>
        {translate('funnel.showAll')}
      </Button>
    </div>
  )
}
