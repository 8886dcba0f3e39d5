/*
 * Checks what a minute of silence brings to a customer: which step follows the latest one, how the
 * time left reads, and when he enters or finishes the funnel. The tests share one table of steps
 * and a clock that stands still, so the dates that the code writes can be compared as fixed text.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { FollowUpRecord } from '../../../shared/followups.ts'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { afterMinute, getNextFollowUp, getTempoRestanteFollowUp } from './next-step.ts'

beforeEach(() => {
  // Month 0 is January; the expected `data` below is this same moment in local time.
  vi.useFakeTimers({ now: new Date(2027, 0, 4, 12) })
  // Vitest runs a function returned from beforeEach after the test, which gives the real clock
  // back.
  return () => void vi.useRealTimers()
})

const step = (id: number | string, dias = '', horas = '', minutos = ''): FollowUpStep => ({
  id,
  tempo: { dias, horas, minutos },
  prompt: `Passo ${id}`,
  midia: '',
})
/**
 * The waits are 10 minutes, 90 minutes and one day, as empty fields and 'x' count as 0. The ids
 * mix numbers and strings because they are compared as strings.
 */
const steps = [step(1, '00', '00', '10'), step('2', '', '1', '30'), step(3, '1', 'x')]

// '4' stands for a step that the table no longer holds: it ends the funnel instead of starting
// again at the first step.
test.each<[FollowUpRecord['idMsgRecebida'], FollowUpStep[], ReturnType<typeof getNextFollowUp>]>([
  [0, steps, steps[0]],
  ['0', steps, steps[0]],
  ['1', steps, steps[1]],
  [2, steps, steps[2]],
  ['3', steps, 'ultimo'],
  ['4', steps, 'ultimo'],
  [0, [], undefined],
])('after step %j comes the right one', (idMsgRecebida, table, next) => {
  expect(getNextFollowUp({ idMsgRecebida }, table)).toEqual(next)
})

// Each unit is rounded down, so one minute short of a day still reads as 23 hours.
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

const settings = { TABEL_FOLLOW_UP: steps, TEMPO_INATIVIDADE_FOLLOW_UP: '60' }
const newcomer = { etapa: 0, idMsgRecebida: 0, proximoFollowUp: '' }
/**
 * With 'agora' already in place, the row with a due step expects no change to the record.
 */
const inFunnel = { etapa: 1, idMsgRecebida: 0, proximoFollowUp: 'agora' }
const data = '04/01/2027 12:00:00'

// The newcomer's 60 silent minutes do not count towards his first step: its wait starts at his
// entry, hence 'em 10 minutos'.
test.each<[string, Partial<FollowUpRecord>, number, ReturnType<typeof afterMinute>]>([
  ['a newcomer who has just written', newcomer, 59.99, {}],
  [
    'a silent newcomer',
    newcomer,
    60,
    { changes: { etapa: 1, status: 'NO FUNIL', data, proximoFollowUp: 'em 10 minutos' }, enteredAfter: 60 },
  ],
  ['a customer whose step is not due', inFunnel, 9, { changes: { proximoFollowUp: 'em 1 minutos' } }],
  ['a customer whose step is due', inFunnel, 10, { due: steps[0] }],
  ['a customer whose step is weeks late', { ...inFunnel, idMsgRecebida: '1' }, 99_999, { due: steps[1] }],
  [
    'a customer after the last step',
    { ...inFunnel, idMsgRecebida: '3' },
    1,
    { changes: { etapa: 3, status: 'FINALIZOU SEM AÇÃO', data, proximoFollowUp: '-' } },
  ],
])('what a minute brings to %s', (_, record, minutes, minute) => {
  // toEqual passes over keys that are undefined, so the rows leave out an absent `due` or
  // `changes`.
  expect(afterMinute(record as FollowUpRecord, settings, minutes * 60_000)).toEqual(minute)
})

// An empty time falls back to 60 minutes, but '0' is a real value and lets him in at once.
test.each([
  ['', 60],
  ['0', 0],
  ['5', 5],
])('with the inactivity time %j a customer comes into the funnel after %d minutes', (time, minutes) => {
  const enteredAfter = (silence: number) =>
    afterMinute(newcomer as FollowUpRecord, { ...settings, TEMPO_INATIVIDADE_FOLLOW_UP: time }, silence * 60_000)
      .enteredAfter
  expect([minutes - 1, minutes].map(enteredAfter)).toEqual([undefined, minutes])
})
