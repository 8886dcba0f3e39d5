import { Input, Switch, TextInput, Title } from '@mantine/core'
import type { ClientDetail } from '../../../shared/settings.ts'
import { changeSettings, useSetting, useSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import classes from './booking.module.css'

/** What the assistant asks of a customer before it books, and what it calls that. */
export function ClientDetails() {
  const translate = useTranslate()
  const details = Object.keys(useSetting('CAMPOS')) as ClientDetail[]
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('agendamentoT.camposDeAgendamento')}
      </Title>
      <Input.Description>{translate('booking.detailsHelp')}</Input.Description>
      {details.map(detail => (
        <Detail key={detail} detail={detail} />
      ))}
    </section>
  )
}

function Detail({ detail }: { detail: ClientDetail }) {
  const translate = useTranslate()
  const label = translate(`clientDetails.${detail}`)
  const isAsked = useSettings(({ CAMPOS }) => Boolean(CAMPOS[detail]))
  const name = useSettings(({ NOME_CAMPOS }) => NOME_CAMPOS[detail])
  return (
    <div className={classes.detail}>
      <Switch
        aria-label={name || detail}
        checked={isAsked}
        onChange={() => changeSettings(({ CAMPOS }) => ({ CAMPOS: { ...CAMPOS, [detail]: !isAsked } }))}
      />
      <TextInput
        aria-label={label}
        placeholder={label}
        value={name}
        onChange={({ target }) =>
          changeSettings(({ NOME_CAMPOS }) => ({ NOME_CAMPOS: { ...NOME_CAMPOS, [detail]: target.value } }))
        }
      />
    </div>
  )
}
