import { Button, Text, Title } from '@mantine/core'
import { IconChevronRight, IconPlus } from '@tabler/icons-react'
import { useId, useState } from 'react'
import type { FlowRecord } from '../../../shared/settings.ts'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { addFlow, removeFlow } from './actions.ts'
import { FlowEditor } from './FlowEditor.tsx'
import classes from './flows.module.css'

const none: FlowRecord[] = []

export function FlowList() {
  const translate = useTranslate()
  const flows = useSetting('FLUXOS') ?? none
  return (
    <section className={classes.panel}>
      <div className={classes.heading}>
        <div>
          <Title order={2} size="h4">
            {translate('fluxo.fluxosWebhook')}
          </Title>
          <Text size="sm">{translate('fluxo.descFluxos')}</Text>
        </div>
        <Button leftSection={<IconPlus size={18} />} onClick={addFlow}>
          {translate('fluxo.adicionarFluxo')}
        </Button>
      </div>
      {flows.length === 0 ? (
        <Text c="dark.1">
          {translate('fluxo.nenhumFluxo')}. {translate('fluxo.descNenhumFluxo')}.
        </Text>
      ) : (
        <ul className={classes.list} aria-label={translate('fluxo.fluxosWebhook')}>
          {flows.map((flow, index) => (
            <Flow key={flow.id} flow={flow} title={flow.nome || `${translate('flows.title')} #${index + 1}`} />
          ))}
        </ul>
      )}
    </section>
  )
}

function Flow({ flow, title }: { flow: FlowRecord; title: string }) {
  const translate = useTranslate()
  const [isOpen, setOpen] = useState(false)
  const id = useId()
  return (
    <li>
      <div className={classes.flow}>
        <button type="button" aria-expanded={isOpen} aria-controls={id} onClick={() => setOpen(!isOpen)}>
          <IconChevronRight size={18} aria-hidden />
          <span>
            <b>{title}</b>
            {!isOpen && flow.palavraChave && (
              <span className={classes.keyword}>
                {translate('fluxo.palavraChave')}: {flow.palavraChave}
              </span>
            )}
          </span>
        </button>
        <Button
          variant="subtle"
          color="gray"
          aria-label={`${translate('fluxo.remover')} ${title}`}
          onClick={() => removeFlow(flow.id)}
        >
          {translate('fluxo.remover')}
        </Button>
      </div>
      <div id={id} hidden={!isOpen}>
        {isOpen && <FlowEditor flow={flow} />}
      </div>
    </li>
  )
}
