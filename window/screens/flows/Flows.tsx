import { Text, Title } from '@mantine/core'
import { useTranslate } from '../../i18n/index.ts'
import { FeatureSwitch } from '../../ui/fields/index.ts'
import { Examples } from './Examples.tsx'
import { FlowList } from './FlowList.tsx'
import classes from './flows.module.css'
import { ServiceAccess } from './ServiceAccess.tsx'

/** Hands chats over to the owner's own systems, and says what somebody who builds one has to know. */
export default function Flows() {
  const translate = useTranslate()
  return (
    <div className={classes.flows}>
      <header>
        <Title order={1} size="h2" mb="xs">
          {translate('fluxo.titulo')}
        </Title>
        <Text mb="sm">{translate('fluxo.descricao')}</Text>
        <FeatureSwitch setting="FLUXO_ATIVO" />
      </header>
      <FlowList />
      <ServiceAccess />
      <Examples />
    </div>
  )
}
