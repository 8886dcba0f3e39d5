import { Text, TextInput } from '@mantine/core'
import type { FlowRecord } from '../../../shared/settings.ts'
import { useTranslate } from '../../i18n/index.ts'
import { NumberField, Segments, SwitchField } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { changeFlow } from './actions.ts'
import classes from './flows.module.css'

const triggers = [
  {
    value: 'keyword',
    label: 'Por palavra-chave',
    text: 'O fluxo será ativado quando o cliente enviar a palavra-chave específica',
  },
  {
    value: 'conversation',
    label: 'Por conversa iniciada',
    text: 'O fluxo será ativado quando o cliente enviar a primeira mensagem',
  },
]

/** What a flow can hear of besides messages, and what it is told then. */
const events = [
  {
    flag: 'notificarAgendamentos',
    label: 'Notificar agendamentos do Google Calendar',
    text: 'Recebe webhook quando agendamentos forem criados, cancelados ou reagendados',
    data: [
      'Tipo de evento (criado/cancelado/reagendado)',
      'Nome do agendamento',
      'Data e horário',
      'Link do Google Meet (se habilitado)',
      'Campos personalizados (campo1, campo2, campo3, campo4)',
    ],
  },
  {
    flag: 'notificarResumoConversa',
    label: 'Notificar resumo de conversa',
    text: 'Recebe webhook quando um resumo de conversa for gerado',
    data: [
      'Resumo da conversa',
      'Intenção 1 (principal)',
      'Intenção 2 (secundária)',
      'Intenção 3 (terciária)',
      'ID do chat',
    ],
  },
  {
    flag: 'notificarFollowUp',
    label: 'Notificar eventos de Follow-Up',
    text: 'Recebe webhook quando cliente interage com follow-up (opt-out ou compra)',
    data: [
      'Data do último follow-up',
      'Hora do último follow-up',
      'Status de opt-out do funil',
      'Status de compra do funil',
      'ID do chat',
    ],
  },
] as const

interface Props {
  flow: FlowRecord
}

export function FlowEditor({ flow }: Props) {
  const translate = useTranslate()
  const change = (changes: Partial<FlowRecord>) => changeFlow(flow.id, changes)
  return (
    <div className={classes.editor}>
      <div className={classes.fields}>
        <TextInput
          label={translate('fluxo.nomeFluxo')}
          placeholder={translate('fluxo.placeholderNome')}
          value={flow.nome}
          onChange={event => change({ nome: event.target.value })}
        />
        <TextInput
          label={translate('fluxo.webhookUrl')}
          description="Endpoint que receberá as mensagens do fluxo. Use plataformas como n8n, Make, Zapier ou seu próprio servidor para processar e responder automaticamente"
          placeholder={translate('fluxo.placeholderWebhookUrl')}
          value={flow.webhookUrl}
          onChange={event => change({ webhookUrl: event.target.value })}
        />
        {!/^\s*https?:\/\/\S/i.test(flow.webhookUrl) && <Missing>{translate('flows.noAddress')}</Missing>}
        {!flow.apenasWebhookSaida && <Trigger flow={flow} />}
      </div>
      <div>
        <SwitchField
          label="Desativar fluxo após tempo sem resposta"
          description="Remove automaticamente o cliente deste fluxo após inatividade"
          value={flow.desativarAposTempo === true}
          onChange={desativarAposTempo => change({ desativarAposTempo })}
        />
        {flow.desativarAposTempo && (
          <NumberField
            label="Tempo de inatividade (minutos)"
            min={1}
            value={flow.tempoDesativar || '10'}
            onChange={tempoDesativar => change({ tempoDesativar })}
          />
        )}
        <SwitchField
          label={translate('fluxo.apenasWebhookSaida')}
          description={translate('fluxo.descApenasWebhookSaida')}
          value={flow.apenasWebhookSaida === true}
          onChange={apenasWebhookSaida => change({ apenasWebhookSaida })}
        />
        {events.map(({ flag, label, text, data }) => (
          <SwitchField
            key={flag}
            label={label}
            description={flow[flag] ? `${text}. Dados enviados: ${data.join(' • ')}` : text}
            value={flow[flag] === true}
            onChange={isOn => change({ [flag]: isOn })}
          />
        ))}
      </div>
    </div>
  )
}

/** What takes a chat into the flow. */
function Trigger({ flow }: Props) {
  const translate = useTranslate()
  const trigger = triggers[flow.gatilhoPorConversaIniciada ? 1 : 0]!
  return (
    <>
      <Segments
        label="Tipo de execução de fluxo (gatilho)"
        value={trigger.value}
        options={triggers}
        onChoose={value => changeFlow(flow.id, { gatilhoPorConversaIniciada: value === 'conversation' })}
      />
      <Text size="sm">{trigger.text}</Text>
      {!flow.gatilhoPorConversaIniciada && (
        <TextInput
          label={translate('fluxo.palavraChave')}
          description={translate('fluxo.descPalavraChave')}
          placeholder={translate('fluxo.placeholderPalavraChave')}
          value={flow.palavraChave}
          onChange={event => changeFlow(flow.id, { palavraChave: event.target.value.toLowerCase() })}
        />
      )}
    </>
  )
}
