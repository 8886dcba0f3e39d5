import { Text } from '@mantine/core'
import { useConnection } from '../../dashboard/index.ts'
import { formatMoment, useTranslate } from '../../i18n/index.ts'
import { PhoneNumber } from '../../ui/PhoneNumber.tsx'
import classes from './Connection.module.css'

/** What WhatsApp does not take from a connected account, and which customers wait for the owner because of it. */
export function Refusals() {
  const translate = useTranslate()
  const { phase, reason, until, refused = [] } = useConnection()
  if (phase !== 'connected' || (!reason && refused.length === 0)) return null
  return (
    <div className={classes.refusals}>
      {reason === 'limited' && (
        <Text c="orange.4">
          {translate(until ? 'answering.limitedUntil' : 'answering.limited', { until: formatMoment(until) })}
        </Text>
      )}
      {refused.length > 0 && (
        <>
          <Text c="orange.4">{translate('answering.refused')}</Text>
          <ul>
            {refused.map((number, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: several customers may hide their numbers
              <li key={index}>{number ? <PhoneNumber number={number} /> : translate('answering.hiddenNumber')}</li>
            ))}
          </ul>
        </>
      )}
    </div>
  )
}
