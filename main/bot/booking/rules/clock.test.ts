import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { adicionarMinutos, criarDataISO, momentOf, saoPauloToday } from './clock.ts'
import { dayNamed, extrairDataDaMensagem, shown, timeTyped, transformarDataEmYMD, validarHora } from './dates.ts'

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

test.each([
  ['14/01/2027', '14/01/2027'],
  ['dia 14/1, às 15h', '14/01/2027 15:00'],
  ['14/01\nàs 9:30', '14/01/2027 09:30'],
  ['2/1', '02/01/2028'],
  ['15h30', '15:30'],
  ['às 3', '15:00'],
  ['03:00', '03:00'],
  ['10 horas', '10:00'],
  ['01/14/2027 at 3:30 pm', '14/01/2027 15:30'],
  ['3pm', '15:00'],
  ['12 a.m.', '00:00'],
  ['14/1 a las 10', '14/01/2027 10:00'],
  ['10', undefined, '10:00'],
  ['08.01.', undefined, '08:01'],
  ['dia 10', undefined],
  ['14/01 ou 15/01', undefined],
  ['depois das 15:00', undefined],
  ['sexta', undefined],
  ['', undefined],
])('who types %j means %s, and %s when asked for the hour', (text, time, hour = time) => {
  vi.setSystemTime('2027-01-04T10:00:00-03:00')
  expect([timeTyped(text, false), timeTyped(text, true)]).toEqual([time, hour])
})

test.each([
  ['hoje', '04/01/2027'],
  ['Amanhã 😊', '05/01/2027'],
  ['na sexta-feira', '08/01/2027'],
  ['domingo', '10/01/2027'],
  ['el jueves', '07/01/2027'],
  ['segunda', undefined],
  ['sexta que vem', undefined],
  ['banana', undefined],
])('who only says %j on a Monday means %s', (text, day) => {
  vi.setSystemTime('2027-01-04T22:00:00-03:00')
  expect(dayNamed(text)).toBe(day)
})

test.each([
  ['1/7', '07/01/2027'],
  ['8/1', '08/01/2027'],
  ['3/1', '01/03/2027'],
  ['14/1', '14/01/2027'],
  ['01/07/2027', '01/07/2027'],
])('in English, where the month may come first, %s is the sooner day: %s', (text, time) => {
  vi.setSystemTime('2027-01-04T10:00:00-03:00')
  expect(timeTyped(text, false, { isEnglish: true })).toBe(time)
})

test.each([
  [6, '6h', '06:00'],
  [6, 'às 6', '06:00'],
  [6, '5h', '17:00'],
  [6, '6pm', '18:00'],
  [12, 'às 8', '20:00'],
  [12, '11h', '23:00'],
  [12, '12h', '12:00'],
  [12, '08:00', '08:00'],
])('where the morning begins at %i, %s is %s', (opens, text, time) => {
  expect(timeTyped(text, false, { opens })).toBe(time)
})
