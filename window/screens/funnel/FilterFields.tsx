/*
 * Draws the search field and the two days that limit which records are shown. The filter itself
 * belongs to the parent: its values come in as props, and changes go out through onSearch and
 * onDays. Each day is checked against the other limit before it is passed on, so a start after the
 * end does not get out.
 */
import { TextInput } from '@mantine/core'
import { IconSearch } from '@tabler/icons-react'
import { useState } from 'react'
import { useTranslate } from '../../i18n/index.ts'
import { DayField } from '../../ui/fields/index.ts'
import { toast } from '../../ui/toast.ts'
import type { Filter } from './customers.ts'
import classes from './Funnel.module.css'

interface Props extends Filter {
  onSearch: (search: string) => void
  /** Without days the range is the present one. */
  onDays: (days?: Pick<Filter, 'from' | 'to'>) => void
}

export function FilterFields({ search, from, to, onSearch, onDays }: Props) {
  const translate = useTranslate()

  // Without an argument onDays drops the whole choice, so both limits go back to the present day,
  // not just the refused one.
  function reset(reason: string) {
    onDays()
    toast.warning(reason)
  }

  return (
    <div className={classes.filter}>
      <TextInput
        type="search"
        label={translate('gestaoFollowUpT.encontrar')}
        placeholder={translate('gestaoFollowUpT.nomeNumeroCliente')}
        leftSection={<IconSearch size={16} />}
        value={search}
        onChange={event => onSearch(event.target.value)}
      />
      <LimitField
        label={translate('gestaoFollowUpT.dataInicio')}
        value={from}
        fits={day => day <= to}
        onChange={day => onDays({ from: day, to })}
        onRefuse={() => reset(translate('gestaoFollowUpT.avisoDataInicial'))}
      />
      <LimitField
        label={translate('gestaoFollowUpT.dataFim')}
        value={to}
        fits={day => day >= from}
        onChange={day => onDays({ from, to: day })}
        onRefuse={() => reset(translate('gestaoFollowUpT.dataFinal'))}
      />
    </div>
  )
}

interface LimitProps {
  label: string
  value: string
  /**
   * The days are compared as strings, so they need a form that sorts by time, such as 2026-03-09.
   * The same day at both ends fits.
   */
  fits: (day: string) => boolean
  onChange: (day: string) => void
  onRefuse: () => void
}

/** A day that does not fit is refused when the owner leaves the field: on the way to 2026 the year is 2020. */
function LimitField({ label, value, fits, onChange, onRefuse }: LimitProps) {
  // Undefined while nothing is being typed, and then the parent's value shows. Otherwise the field
  // keeps what was typed, even if it was not passed on.
  const [typed, setTyped] = useState<string>()
  return (
    <DayField
      label={label}
      value={typed ?? value}
      onChange={day => {
        setTyped(day)
        if (day && fits(day)) onChange(day)
      }}
      onBlur={() => {
        // From here the parent's value shows again. A field left empty returns to the last
        // accepted day without a warning.
        setTyped(undefined)
        if (typed && !fits(typed)) onRefuse()
      }}
    />
  )
}
