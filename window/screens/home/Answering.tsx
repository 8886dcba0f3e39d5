import { Text } from '@mantine/core'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { type ConnectionPhase, type Hurdle, useConnection, useSavedSettings } from '../../dashboard/index.ts'
import { formatMoment, useTranslate } from '../../i18n/index.ts'
import { isSilencing } from './hurdles.tsx'

interface Props {
  phase: ConnectionPhase
  hurdle: Hurdle | undefined
}

/** Says whether customers are answered at this moment, and what is in the way. */
export function Answering({ phase, hurdle }: Props) {
  const translate = useTranslate()
  const list = useSavedSettings(vipList) ?? ''
  const { until } = useConnection()
  const isConnected = phase === 'connected'
  const isSilent = isSilencing(hurdle)
  const answered = list ? 'answering.vips' : 'answering.everyone'
  return (
    <>
      {isConnected && (
        <Text c={isSilent ? 'orange.4' : undefined}>
          {translate(isSilent ? 'answering.nobody' : answered, { list })}
        </Text>
      )}
      {(hurdle || !isConnected) && (
        <Text c="dark.1">
          {translate(hurdle ? `hurdles.${hurdle}` : `connection.${phase}`, { until: formatMoment(until) })}
        </Text>
      )}
    </>
  )
}

/** The list whose numbers alone are answered; an empty one excludes nobody. */
function vipList(saved: InstanceSettings): string | undefined {
  if (saved.LISTA_RESPONDER !== 'habilitada') return undefined
  const list = saved.SOMENTE_RESPONDER?.find(({ nome }) => nome === saved.LISTA_SELECIONADA_RESPONDER)
  return list?.numeros?.length ? list.nome : undefined
}
