import { expect, test } from 'vitest'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import type { FollowUpStep, InstanceSettings } from '../../../shared/settings.ts'
import { afterMinute, type Circumstances, getNextFollowUpWithTime, getTempoRestanteFollowUp } from './next-step.ts'

const NOON = new Date(2027, 0, 4, 12)

const step = (id: number | string, dias = '', horas = '', minutos = ''): FollowUpStep => ({
  id,
  tempo: { dias, horas, minutos },
  prompt: `Passo ${id}`,
  midia: '',
})
const steps = [step(1, '00', '00', '10'), step('2', '', '1', '30'), step(3, '1', 'x')]

const customer = (changes: Partial<FollowUpRecord> = {}): FollowUpRecord => ({
  nome: 'Ana',
  numero: '5511988887777@s.whatsapp.net',
  etapa: 1,
  status: 'NO FUNIL',
  instanceId: 'default',
  idMsgRecebida: 0,
  data: '04/01/2027 12:00:00',
  dataUltimoFollowUp: '',
  proximoFollowUp: '',
  user: { id: '', name: '', lid: '' },
  ...changes,
})

const minutes = (count: number) => NOON.getTime() + count * 60_000

test.each<[FollowUpRecord['idMsgRecebida'], FollowUpStep[], ReturnType<typeof getNextFollowUpWithTime>]>([
  [0, steps, { step: steps[0]!, dueAt: minutes(10) }],
  ['0', steps, { step: steps[0]!, dueAt: minutes(10) }],
  ['1', steps, { step: steps[1]!, dueAt: minutes(90) }],
  [2, steps, { step: steps[2]!, dueAt: minutes(24 * 60) }],
  ['3', steps, 'ultimo'],
  ['4', steps, undefined],
  [0, [], undefined],
])('after step %j comes the right one', (idMsgRecebida, table, next) => {
  expect(getNextFollowUpWithTime(customer({ idMsgRecebida }), table)).toEqual(next)
})

test.each([
  [-1, 'agora'],
  [0.5, 'em 0 minutos'],
  [59, 'em 59 minutos'],
  [60, 'em 1 horas'],
  [24 * 60 - 1, 'em 23 horas'],
  [24 * 60, 'em 1 dias'],
])('%d minutes before a step the owner reads "%s"', (left, text) => {
  expect(getTempoRestanteFollowUp(left * 60_000)).toBe(text)
})

const ordinary: Circumstances = {
  wroteAt: () => 0,
  isServed: () => false,
  rests: () => false,
  isDropped: () => false,
}

const settings = { TABEL_FOLLOW_UP: steps, TEMPO_INATIVIDADE_FOLLOW_UP: '60' } as InstanceSettings
const newcomer = customer({ etapa: 0, status: 'AGUARDANDO INATIVIDADE' })
const inFunnel: Partial<FollowUpRecord> = { etapa: 1, status: 'NO FUNIL' }

test.each<[string, FollowUpRecord, number, Partial<FollowUpRecord> | undefined, boolean]>([
  ['a newcomer who has just written', newcomer, 59.99, undefined, false],
  [
    'a silent newcomer',
    newcomer,
    60,
    { ...inFunnel, data: '04/01/2027 13:00:00', proximoFollowUp: 'em 10 minutos' },
    false,
  ],
  ['a customer whose step is not due', customer({ proximoFollowUp: 'em 1 minutos' }), 9, undefined, false],
  ['a customer whose step is due', customer(), 10, { proximoFollowUp: 'agora' }, true],
  [
    'a customer after the last step',
    customer({ idMsgRecebida: '3' }),
    1,
    { etapa: 3, status: 'FINALIZOU SEM AÇÃO', data: '04/01/2027 12:01:00', proximoFollowUp: '-' },
    false,
  ],
  ['a customer who has bought', customer({ etapa: 2, status: 'COMPROU' }), 9999, undefined, false],
  ['a customer since a time that nobody can read', customer({ data: 'ontem' }), 9999, { proximoFollowUp: '-' }, false],
])('what a minute brings to %s', (_, record, after, changes, isDue) => {
  const records = [record]
  const minute = afterMinute(records, settings, new Date(minutes(after)), ordinary)
  if (changes) expect(minute.records).toEqual([{ ...record, ...changes }])
  else expect(minute.records).toBe(records)
  expect(minute.due).toEqual(isDue ? [{ record: minute.records[0], step: steps[0] }] : [])
})

test.each<[string, FollowUpRecord, number, Partial<FollowUpRecord>, number | undefined]>([
  ['the step after it comes at its time', customer(), 100, { proximoFollowUp: 'agora' }, 1],
  [
    'he gets nothing where none is left',
    customer({ idMsgRecebida: '2' }),
    25 * 60,
    { proximoFollowUp: '-' },
    undefined,
  ],
  ['he does not come into the funnel before somebody writes again', newcomer, 90, newcomer, undefined],
])('of whom a step was to come while he waited for the shop: %s', (_, record, after, changes, place) => {
  const waitedUntil = minutes(record.idMsgRecebida ? 9999 : 80)
  const circumstances = { ...ordinary, isDropped: (_: FollowUpRecord, dueAt: number) => dueAt < waitedUntil }
  const { records, due, entered } = afterMinute([record], settings, new Date(minutes(after)), circumstances)
  expect(records).toMatchObject([changes])
  expect(due.map(({ step }) => step)).toEqual(place === undefined ? [] : [steps[place]])
  expect(entered).toEqual([])
})

test('a minute in which nobody is due passes quickly, however many wait', () => {
  const records = Array.from({ length: 10_000 }, (_, place) =>
    customer({ etapa: place % 5, proximoFollowUp: 'em 8 minutos' }),
  )
  const times = Array.from({ length: 5 }, () => {
    const start = performance.now()
    expect(afterMinute(records, settings, new Date(minutes(2)), ordinary).records).toBe(records)
    return performance.now() - start
  })
  expect(Math.min(...times)).toBeLessThan(100)
})
