import { Text, Title } from '@mantine/core'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import classes from './ratings.module.css'
import { type Ratings, summaryOf } from './summary.ts'

/** The share of happy customers, and how many stars the shop got how often. */
export function Grades({ ratings }: { ratings: Ratings }) {
  const translate = useTranslate()
  const { total, notas, positivas, mediaPositiva } = summaryOf(ratings)
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('analyticsInsights.avaliacoes')}
      </Title>
      <div>
        <strong className={classes.positive} data-empty={total === 0 || undefined}>
          {mediaPositiva}%
        </strong>
        <Text>{translate('analyticsInsights.mediaAvaliacoesPositivas')}</Text>
        <Text size="sm" c="dark.2">
          {translate('ratings.positive', { positive: formatNumber(positivas), total: formatNumber(total) })}
        </Text>
      </div>
      <ul className={classes.grades}>
        {notas.map(({ nota, quantidade, percentual }) => (
          <li key={nota}>
            <span role="img" aria-label={`${nota}★`} className={classes.stars}>
              {'★'.repeat(nota)}
              <i>{'★'.repeat(5 - nota)}</i>
            </span>
            <span className={classes.share}>
              <span style={{ width: `${percentual}%` }} />
            </span>
            <span>{formatNumber(quantidade)}</span>
            <span>{percentual}%</span>
          </li>
        ))}
      </ul>
    </section>
  )
}
