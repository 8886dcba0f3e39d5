import { Button, Text } from '@mantine/core'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { type Filter, foundOnAnyDay } from './customers.ts'
import classes from './Funnel.module.css'

interface Props {
  records: readonly FollowUpRecord[]
  search: string
  /** How many of them the table shows. */
  shown: number
  onDays: (days: Pick<Filter, 'from' | 'to'>) => void
}

/** Below the table: says where the customers are who are not in it. */
export function OtherCustomers({ records, search, shown, onDays }: Props) {
  const translate = useTranslate()
  const { count, from, to } = foundOnAnyDay(records, search)
  if (from === undefined || to === undefined) {
    return <Text className={classes.nothing}>{translate(search ? 'funnel.nobodyFound' : 'funnel.nobody')}</Text>
  }
  if (count === shown) return null
  return (
    <div className={shown > 0 ? classes.others : classes.nothing}>
      <Text>{translate('funnel.otherDays', { count: formatNumber(count - shown) })}</Text>
      <Button variant="default" size={shown > 0 ? 'compact-sm' : undefined} onClick={() => onDays({ from, to })}>
        {translate('funnel.showAll')}
      </Button>
    </div>
  )
}
