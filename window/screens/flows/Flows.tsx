import { Text, Title } from '@mantine/core'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingSwitch } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { UnreachedSystems } from '../../ui/UnreachedSystems.tsx'
import { Examples } from './Examples.tsx'
import { FlowList } from './FlowList.tsx'
import classes from './flows.module.css'
import { ServiceAccess } from './ServiceAccess.tsx'

/** Hands chats over to the owner's own systems, and says what somebody who builds one has to know. */
export default function Flows() {
  const translate = useTranslate()
  const isOn = useSetting('FLUXO_ATIVO') === true
  return (
    <div className={classes.flows}>
      <header>
        <Title order={1} size="h2" mb="xs">
          {translate('fluxo.titulo')}
        </Title>
        <Text mb="sm">{translate('fluxo.descricao')}</Text>
        <SettingSwitch
          setting="FLUXO_ATIVO"
          label={translate('features.FLUXO_ATIVO')}
          description={!isOn && <Missing>{translate('flows.off')}</Missing>}
        />
        <UnreachedSystems />
      </header>
      <FlowList />
      <ServiceAccess />
      <Examples />
    </div>
  )
}
