/*
 * Brings together the records of the funnel, the filter and the dialog for a customer's status.
 * The records from useFunnel are narrowed by search and days to `shown`, which feeds the counters,
 * the list and the export alike, so the three agree. Choosing a customer in the list opens the
 * dialog, and what is confirmed there goes to changeFollowUpStatus.
 */
import { Button, Title } from '@mantine/core'
import { IconFileSpreadsheet } from '@tabler/icons-react'
import { useMemo, useState } from 'react'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import { openDialog } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { today } from '../../ui/today.ts'
import { Counters } from './Counters.tsx'
import { Customers } from './Customers.tsx'
import { type Filter, filterFollowUpClients } from './customers.ts'
import { exportFollowUpClients } from './export.ts'
import { FilterFields } from './FilterFields.tsx'
import classes from './Funnel.module.css'
import { useFunnel } from './funnel.ts'
import { OtherCustomers } from './OtherCustomers.tsx'
import { FollowUpStatusDialog } from './StatusDialog.tsx'

/** The customers whom the assistant reminds of the shop, and how far each of them has come. */
export default function Funnel() {
  const translate = useTranslate()
  // `records` may be missing. The counters then work on an empty list, and neither Customers nor
  // OtherCustomers is drawn.
  const { records, changeFollowUpStatus, remove } = useFunnel()
  const [search, setSearch] = useState('')
  // Becomes undefined again when FilterFields calls onDays without days.
  const [days, setDays] = useState<Pick<Filter, 'from' | 'to'>>()
  const [chosen, setChosen] = useState<FollowUpRecord>()
  // Without a choice of the owner's it is the present day, also when the window stays open overnight.
  const { from, to } = days ?? { from: today(), to: today() }
  // Depends on the two strings and not on an object holding them, which could be new at each
  // render and defeat the memo. The same values make up the key of Customers: a changed filter
  // mounts the list afresh, while a changed record leaves it in place.
  const shown = useMemo(() => filterFollowUpClients(records ?? [], { search, from, to }), [records, search, from, to])

  // The dialog is opened by its name alone, so the customer has to reach it separately, through
  // the state.
  function choose(customer: FollowUpRecord) {
    setChosen(customer)
    openDialog('follow-up-status')
  }

  return (
    <div className={classes.funnel}>
      <Title order={1} size="h2">
        {translate('gestaoFollowUpT.gestaoClientesFunil')}
      </Title>
      <Counters records={shown} />
      <section className={classes.panel}>
        <FilterFields search={search} from={from} to={to} onSearch={setSearch} onDays={setDays} />
        {shown.length > 0 && (
          <Customers key={`${search} ${from} ${to}`} records={shown} onChange={choose} onRemove={remove} />
        )}
        {records && <OtherCustomers records={records} search={search} shown={shown.length} onDays={setDays} />}
        <Button
          className={classes.export}
          variant="default"
          leftSection={<IconFileSpreadsheet size={18} />}
          onClick={() => exportFollowUpClients(shown)}
        >
          {translate('gestaoFollowUpT.exportarLista')}
        </Button>
      </section>
      <FollowUpStatusDialog customer={chosen} onConfirm={changeFollowUpStatus} />
    </div>
  )
}
