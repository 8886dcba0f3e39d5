import { Select, Text, Title } from '@mantine/core'
import { useState } from 'react'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { Ring } from './Ring.tsx'
import classes from './ratings.module.css'
import { type Ratings, reasonsOf } from './summary.ts'

/** No customer's reason is empty. */
const ALL = ''
const MOST_OPTIONS = 100
const MOST_LETTERS = 25

const colours = ['#ffd700', '#ff6b9d', '#3b82f6', '#9d4edd', '#06ffa5', '#ff9e00']

const shortened = (text: string): string => {
  const letters = [...text]
  return letters.length > MOST_LETTERS ? `${letters.slice(0, MOST_LETTERS).join('')}...` : text
}

/** Why customers gave their grades. */
export function Reasons({ ratings }: { ratings: Ratings }) {
  const translate = useTranslate()
  const [chosen, setChosen] = useState(ALL)
  const { names, shown } = reasonsOf(ratings, chosen)
  const options = [
    { value: ALL, label: translate('analyticsInsights.todos') },
    ...names.map(name => ({ value: name, label: name })),
  ]
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('analyticsInsights.insightsUsuarios')}
      </Title>
      <Ring slices={shown.map(({ percentual }, index) => ({ share: percentual, colour: colours[index]! }))}>
        <strong>{formatNumber(ratings.length)}</strong>
        {translate('ratings.total', { total: ratings.length })}
      </Ring>
      {shown.length === 0 && (
        <Text c="dark.2" ta="center">
          {translate('ratings.noReasons')}
        </Text>
      )}
      <ul className={classes.reasons}>
        {shown.map(({ motivo, percentual }, index) => (
          <li key={motivo} title={motivo}>
            <i style={{ background: colours[index] }} />
            <span>{shortened(motivo)}</span>
            <span>{formatNumber(percentual)}%</span>
          </li>
        ))}
      </ul>
      <Select
        label={translate('ratings.reason')}
        data={options}
        value={names.includes(chosen) ? chosen : ALL}
        onChange={value => setChosen(value ?? ALL)}
        searchable
        limit={MOST_OPTIONS}
        allowDeselect={false}
        checkIconPosition="right"
      />
    </section>
  )
}
