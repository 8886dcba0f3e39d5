import { expect, onTestFinished, test, vi } from 'vitest'
import { newSettings } from '../../../shared/defaults.ts'
import type { FlowRecord } from '../../../shared/settings.ts'
import { startServices } from '../../../simulator/services/index.ts'
import { until } from '../../../simulator/testing.ts'
import { settings } from '../../state.ts'
import { enviarWebhookAgendamento, enviarWebhookFollowUp, enviarWebhookResumoConversa } from './index.ts'

/** A flow's message, with its fields in their order. */
const inJson = (body: unknown) => JSON.stringify(body).replace(/"\d{4}-\d\d-\d\dT[\d:]{8}\.\d{3}Z"/, '"now"')

test('every flow that wants to hears of an appointment, also beside one that does not answer', async () => {
  const { addresses, requests, script, close } = await startServices()
  onTestFinished(close)
  const flow = (name: string, changes?: Partial<FlowRecord>) =>
    ({ id: name, webhookUrl: `${addresses.hooks}/${name}`, notificarAgendamentos: true, ...changes }) as FlowRecord
  const FLUXOS = [
    flow('broken', { webhookUrl: 'http://127.0.0.1:1/' }),
    flow('crm'),
    flow('silent', { notificarAgendamentos: false }),
    flow('unfinished', { webhookUrl: '' }),
    flow('agenda'),
  ]
  script([{ service: 'hooks', delay: 60_000 }, { service: 'hooks' }])
  settings.set('loja', { ...newSettings(), FLUXO_ATIVO: false, FLUXOS })

  enviarWebhookAgendamento('loja', 'criado', { nomeAgendamento: 'Corte', data: '2027-01-05', horario: '14:30' })
  // A system that does not answer is given up after ten seconds.
  await vi.waitUntil(() => requests.length === 2, 5000)
  expect(requests.map(({ path }) => path).sort()).toEqual(['/agenda', '/crm'])
  expect(inJson(requests[0]!.body)).toBe(
    '{"instanceId":"loja","tipoNotificacao":"agendamento","tipoEvento":"criado","nomeAgendamento":"Corte",' +
      '"data":"2027-01-05","horario":"14:30","googleMeet":null,"campo1":"","campo2":"","campo3":"","campo4":"",' +
      '"chatId":"","eventId":"","timestamp":"now"}',
  )
})

test('only the flows that want to hear of summaries and of customers who leave the follow-ups', async () => {
  const { addresses, requests, close } = await startServices()
  onTestFinished(close)
  const FLUXOS = (['notificarAgendamentos', 'notificarResumoConversa', 'notificarFollowUp'] as const).map(
    flag => ({ nome: flag, webhookUrl: `${addresses.hooks}/${flag}`, [flag]: true }) as Partial<FlowRecord>,
  )
  settings.set('loja', { ...newSettings(), FLUXOS: FLUXOS as FlowRecord[] })

  enviarWebhookResumoConversa('loja', {
    resumo: 'Ana quer um bolo.',
    intencao1: 'comprar',
    intencao2: '',
    intencao3: '',
    chatId: '5511988887777@s.whatsapp.net',
    chatName: null,
  })
  enviarWebhookFollowUp('loja', {
    tipoEvento: 'optout',
    ultimoFollowUpData: '04/01/2027',
    ultimoFollowUpHora: '16:30:00',
    followUpFunilOptOut: true,
    followUpFunilComprou: false,
    chatId: '5511988887777@s.whatsapp.net',
    chatName: 'Ana',
  })
  await until(() => requests.length === 2)
  expect(requests.map(({ path, body }) => [path, inJson(body)])).toEqual([
    [
      '/notificarResumoConversa',
      '{"instanceId":"loja","tipoNotificacao":"resumoConversa","resumo":"Ana quer um bolo.","intencao1":"comprar",' +
        '"intencao2":"","intencao3":"","chatId":"5511988887777@s.whatsapp.net","chatName":"",' +
        '"timestamp":"now"}',
    ],
    [
      '/notificarFollowUp',
      '{"instanceId":"loja","tipoNotificacao":"followUp","tipoEvento":"optout","ultimoFollowUpData":"04/01/2027",' +
        '"ultimoFollowUpHora":"16:30:00","followUpFunilOptOut":true,"followUpFunilComprou":false,' +
        '"chatId":"5511988887777@s.whatsapp.net","chatName":"Ana","timestamp":"now"}',
    ],
  ])
})
