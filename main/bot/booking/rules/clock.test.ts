import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { adicionarMinutos, criarDataISO, momentOf, saoPauloToday } from './clock.ts'
import { extrairDataDaMensagem, shown, transformarDataEmYMD, validarHora } from './dates.ts'

const zone = process.env.TZ
afterAll(() => {
  process.env.TZ = zone
})

beforeEach(() => void vi.useFakeTimers())

test.each(['UTC', 'America/Sao_Paulo', 'Europe/Lisbon'])('a computer in %s books in São Paulo time', TZ => {
  process.env.TZ = TZ
  vi.setSystemTime('2026-03-06T02:59:59Z')
  expect(saoPauloToday()).toBe('2026-03-05')
  const { dataInicio, dataFim } = criarDataISO('2026-03-29', '01:30', '00:30')
  expect([dataInicio, dataFim]).toEqual(['2026-03-29T01:30:00.000-03:00', '2026-03-29T02:00:00.000-03:00'])
  expect(momentOf('2026-03-29T00:30:00-04:00')).toBe(dataInicio)
  expect(shown(dataInicio)).toBe('29/03/2026 01:30')
})

test.each([
  ['2025-12-31', '23:45', '00:30', '2026-01-01T00:15'],
  ['2025-03-25', '14:00', '48:00', '2025-03-27T14:00'],
  ['2025-03-25', '14:00', '', '2025-03-25T15:00'],
  ['2025-03-25', '14:00', '00:00', '2025-03-25T15:00'],
])('what begins on %s at %s and lasts %j ends at %s', (day, hour, length, end) => {
  expect(criarDataISO(day, hour, length).dataFim).toBe(`${end}:00.000-03:00`)
})

test.each([
  ['09:45', '00:30', '10:15'],
  ['9:5', '0:5', '09:10'],
  ['23:30', '01:00', '24:30'],
  ['10:00', '00:150', '12:30'],
])('%s and %s later is %s', (time, duration, end) => {
  expect(adicionarMinutos(time, duration)).toBe(end)
})

test.each([
  ['29/02/2024', '2024-02-29'],
  ['29/02/2000', '2000-02-29'],
  ['31/12/0000', '0000-12-31'],
  ...['29/02/2025', '29/02/1900', '31/04/2025', '00/01/2025', '01/13/2025', '1/1/2025', '01/01/25'].map(date => [date]),
  ...['2025-01-01', ' 01/01/2025', '01/01/2025\n'].map(date => [date]),
])('the date %j is the day %s', (date, day) => {
  expect(transformarDataEmYMD(date!)).toBe(day)
})

test('a date is found within a sentence', () => {
  expect(extrairDataDaMensagem('pode ser 01/02/2025 ou 03/04/2025?')).toBe('01/02/2025')
  expect(extrairDataDaMensagem('dia 5/3/2025')).toBeUndefined()
})

test('only what a clock can show is a time', () => {
  expect(['00:00', '19:59', '23:59'].filter(validarHora)).toHaveLength(3)
  expect(['24:00', '29:59', '12:60', '9:00', ' 09:00', '09:00\n', '09h00'].filter(validarHora)).toEqual([])
})
