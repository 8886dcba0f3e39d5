/*
 * Draws the customers as a row of headings above a virtual list with memoised rows. The records
 * and both callbacks come from the parent. A row changes nothing itself: its buttons hand the
 * whole record to onChange or onRemove.
 */
import { Button } from '@mantine/core'
import { memo } from 'react'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import { PhoneNumber } from '../../ui/PhoneNumber.tsx'
import { VirtualList } from '../../ui/VirtualList.tsx'
import { nextOf, statusTexts } from './customers.ts'
import classes from './Funnel.module.css'

/**
 * In the order of the six columns of a Customer row, so a column that is added or moved there has
 * to be changed here too. The headings are hidden from screen readers.
 */
const headings: TextKey[] = [
  'gestaoFollowUpT.nome',
  'gestaoFollowUpT.numero',
  'gestaoFollowUpT.etapa',
  'gestaoFollowUpT.proximo',
  'gestaoFollowUpT.status',
  'gestaoFollowUpT.acao',
]

/**
 * The memoised rows compare these functions by identity. Scrolling passes the same ones on, while
 * new ones would make the rows draw again.
 */
interface Actions {
  onChange: (customer: FollowUpRecord) => void
  onRemove: (customer: FollowUpRecord) => void
}

export function Customers({ records, onChange, onRemove }: Actions & { records: FollowUpRecord[] }) {
  const translate = useTranslate()
  return (
    <div>
      <div className={`${classes.row} ${classes.headings}`} aria-hidden>
        {headings.map(heading => (
          <span key={heading}>{translate(heading)}</span>
        ))}
      </div>
      <VirtualList items={records} label={translate('gestaoFollowUpT.gestaoClientesFunil')} rowHeight={56} rows={9}>
        {customer => <Customer customer={customer} onChange={onChange} onRemove={onRemove} />}
      </VirtualList>
    </div>
  )
}

/** Drawn once, however far the list is scrolled. */
const Customer = memo(({ customer, onChange, onRemove }: Actions & { customer: FollowUpRecord }) => {
  // A status that has no entry in statusTexts is handed to translate as it is, so the column is
  // not left without a value.
  const translate = useTranslate()
  const number = numberOf(customer.numero)
  // The buttons carry the same words in every row. With the name and number in their labels, a
  // screen reader can tell whose button it is.
  const who = `${customer.nome} ${number}`
  return (
    <div className={classes.row}>
      <span className={classes.name}>{customer.nome}</span>
      <PhoneNumber number={number} />
      <span className={classes.stage}>{customer.etapa}</span>
      <span className={classes.next}>{nextOf(customer)}</span>
      <span className={classes.status} data-status={customer.status}>
        {translate(statusTexts[customer.status] ?? customer.status)}
      </span>
      <span className={classes.actions}>
        <Button
          size="compact-sm"
          variant="default"
          aria-label={`${translate('gestaoFollowUpT.conversao')} ${who}`}
          onClick={() => onChange(customer)}
        >
          {translate('gestaoFollowUpT.conversao')}
        </Button>
        {/* Who has opted out stays on the list, which keeps reminders from him. */}
        {customer.status !== 'OPT-OUT' && (
          <Button
            size="compact-sm"
            variant="subtle"
            color="gray"
            aria-label={`${translate('gestaoFollowUpT.sair')} ${who}`}
            onClick={() => onRemove(customer)}
          >
            {translate('gestaoFollowUpT.sair')}
          </Button>
        )}
      </span>
    </div>
  )
})
