/*
 * Shows a total for each of four statuses, counted by countOf from the records passed in. Funnel
 * passes the filtered ones, so the numbers follow the search and the chosen days.
 */
import type { FollowUpRecord } from '../../../shared/followups.ts'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { countOf } from './customers.ts'
import classes from './Funnel.module.css'

/**
 * The order here is the order on the page.
 */
const counters = [
  { status: 'NO FUNIL', label: 'gestaoFollowUpT.totalFunil' },
  { status: 'COMPROU', label: 'gestaoFollowUpT.conversao' },
  { status: 'OPT-OUT', label: 'gestaoFollowUpT.optOut' },
  { status: 'FINALIZOU SEM AÇÃO', label: 'gestaoFollowUpT.fimSemAcao' },
] as const

/** What has become of the customers on display. */
export function Counters({ records }: { records: readonly FollowUpRecord[] }) {
  const translate = useTranslate()
  return (
    <dl className={classes.counters}>
      {counters.map(({ status, label }) => {
        // The share is shown for every status but 'NO FUNIL', which has its count alone.
        const { count, share } = countOf(records, status)
        return (
          <div key={status}>
            <dt>{translate(label)}</dt>
            <dd>
              {formatNumber(count)} {status !== 'NO FUNIL' && <span>({share}%)</span>}
            </dd>
          </div>
        )
      })}
    </dl>
  )
}
