import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { newSettings } from '../../../../shared/defaults.ts'
import { settings } from '../../../state.ts'
import { adicionarMinutos, criarDataISO, saoPauloToday, shownStart } from './clock.ts'
import { extrairDataDaMensagem, transformarDataEmYMD, validarHora } from './dates.ts'

const zone = process.env.TZ
afterAll(() => {
  process.env.TZ = zone
})

beforeEach(() => void vi.useFakeTimers())

const lasting = (DURACAO_AGENDAMENTO: string) => settings.set('loja', { ...newSettings(), DURACAO_AGENDAMENTO })

test.each(['UTC', 'America/Sao_Paulo', 'Europe/Lisbon'])('a computer in %s books in São Paulo time', TZ => {
  process.env.TZ = TZ
  vi.setSystemTime('2026-03-06T02:59:59Z')
  expect(saoPauloToday()).toBe('2026-03-05')
  lasting('00:30')
  const { dataInicio, dataFim } = criarDataISO('29/03/2026', '01:30', 'loja')
  expect([dataInicio, dataFim]).toEqual(['2026-03-29T01:30:00.000-03:00', '2026-03-29T02:00:00.000-03:00'])
  expect([dataInicio, '2026-03-29T00:30:00-04:00', '2026-03-29'].map(shownStart)).toEqual([
    '29/03/2026 01:30',
    '29/03/2026 01:30',
    '',
  ])
})

test.each([
  ['2025-3-25', '14:00', '00:30', '2025-03-25T14:30'],
  ['5/3/2025', '09:30', '01:00', '2025-03-05T10:30'],
  ['31/12/2025', '23:45', '00:30', '2026-01-01T00:15'],
  ['25/03/2025', '14:00', '48:00', '2025-03-27T14:00'],
  ['25/03/2025', '14:00', '', '2025-03-25T15:00'],
  ['25/03/2025', '14:00', '00:00', '2025-03-25T15:00'],
])('what begins on %s at %s and lasts %j ends at %s', (date, time, length, end) => {
  lasting(length)
  expect(criarDataISO(date, time, 'loja').dataFim).toBe(`${end}:00.000-03:00`)
})

test('what is no date or no time is not booked', () => {
  lasting('00:30')
  expect(() => criarDataISO('25.03.2025', '14:00', 'loja')).toThrow('Formato de data inválido: 25.03.2025. Use')
  expect(() => criarDataISO('25/03/2025', '25:00', 'loja')).toThrow()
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
