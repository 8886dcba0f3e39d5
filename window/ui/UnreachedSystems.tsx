import { Text } from '@mantine/core'
import { flowEvents, useConnection, useSetting } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'

/** Names the flows whose systems do not take what they are sent: nobody answers the customers there. */
export function UnreachedSystems() {
  const translate = useTranslate()
  const { unreached = [] } = useConnection()
  const flows = useSetting('FLUXOS') ?? []
  const isOn = useSetting('FLUXO_ATIVO') === true
  const names = flows.flatMap((flow, index) =>
    // Events go out whether or not chats enter flows.
    unreached.includes(flow.webhookUrl) && (isOn || flowEvents.some(event => flow[event]))
      ? flow.nome || `${translate('flows.title')} #${index + 1}`
      : [],
  )
  if (names.length === 0) return null
  return <Text c="orange.4">{translate('flows.unreached', { flows: names.join(', ') })}</Text>
}
