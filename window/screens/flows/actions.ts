import type { FlowRecord } from '../../../shared/settings.ts'
import { changeSettings } from '../../dashboard/index.ts'

const newFlow = (): FlowRecord => ({
  id: String(Date.now()),
  nome: '',
  palavraChave: '',
  webhookUrl: '',
  desativarAposTempo: false,
  tempoDesativar: '10',
  apenasWebhookSaida: false,
  gatilhoPorConversaIniciada: false,
  notificarAgendamentos: false,
  notificarResumoConversa: false,
  notificarFollowUp: false,
})

export const addFlow = (): void => changeFlows(flows => [...flows, newFlow()])

export const changeFlow = (id: string, changes: Partial<FlowRecord>): void =>
  changeFlows(flows => flows.map(flow => (flow.id === id ? { ...flow, ...changes } : flow)))

export const removeFlow = (id: string): void => changeFlows(flows => flows.filter(flow => flow.id !== id))

const changeFlows = (change: (flows: FlowRecord[]) => FlowRecord[]): void =>
  changeSettings(({ FLUXOS = [] }) => ({ FLUXOS: change(FLUXOS) }))
