import { expect, onTestFinished, test, vi } from 'vitest'
import { newSettings } from '../../../shared/defaults.ts'
import type { WeekdayHours } from '../../../shared/settings.ts'
import { timeOf } from '../../ui/fields/times.ts'
import { lengthOf, tenInSaoPaulo } from './times.ts'
import { hoursFault } from './week.ts'

test.each([
  ['9', '09:00'],
  ['18', '18:00'],
  ['930', '09:30'],
  ['1830', '18:30'],
  ['9h', '09:00'],
  ['9h30', '09:30'],
  ['9.30', '09:30'],
  ['8,30', '08:30'],
  ['8;30', '08:30'],
  [' 18:30 ', '18:30'],
  ['18 horas', '18:00'],
  ['9h 30min', '09:30'],
  ['9h30m', '09:30'],
  ['2:00 PM', '14:00'],
  ['12:30 a. m.', '00:30'],
  ['24', undefined],
  ['9:60', undefined],
  ['9:3', undefined],
  ['10.3', undefined],
  ['cedo', undefined],
])('the hour "%s" is %s', (typed, time) => expect(timeOf(typed)).toBe(time))

test.each([
  ['45', '00:45'],
  ['90', '01:30'],
  ['120', '02:00'],
  ['5 min', '00:05'],
  ['45 minutos', '00:45'],
  ['1', '01:00'],
  ['2 horas', '02:00'],
  ['1,5', '01:30'],
  ['1h30', '01:30'],
  ['1h 30', '01:30'],
  ['1h30min', '01:30'],
  ['1:30h', '01:30'],
  ['1;30', '01:30'],
  ['90 min.', '01:30'],
  ['00:30', '00:30'],
  ['48:00', '48:00'],
  ['48:30', undefined],
  ['0', undefined],
  ['1,30', undefined],
  ['curto', undefined],
])('the length "%s" is %s', (typed, length) => expect(lengthOf(typed)).toBe(length))

test.each<[string, WeekdayHours, WeekdayHours, ReturnType<typeof hoursFault>]>([
  ['hours', { inicio: '09:00', fim: '18:00' }, { inicio: '', fim: '' }, undefined],
  ['hours with a break', { inicio: '09:00', fim: '18:00' }, { inicio: '12:00', fim: '13:00' }, undefined],
  ['no hours', { inicio: '09:00', fim: '' }, { inicio: '', fim: '' }, 'noHours'],
  ['hours past midnight', { inicio: '18:00', fim: '02:00' }, { inicio: '', fim: '' }, 'endsFirst'],
  ['half a break', { inicio: '09:00', fim: '18:00' }, { inicio: '', fim: '13:00' }, 'breakUnfinished'],
  ['a break that ends first', { inicio: '09:00', fim: '18:00' }, { inicio: '13:00', fim: '12:00' }, 'endsFirst'],
])('an open day with %s', (_what, hours, pause, fault) => {
  const settings = newSettings()
  const day = { ...settings, HORARIOS: { ...settings.HORARIOS, segunda: hours } }
  const open = { ...settings.DIAS_ATIVOS, segunda: true }
  expect(
    hoursFault(
      { ...day, DIAS_ATIVOS: open, HORARIOS_PAUSA: { ...settings.HORARIOS_PAUSA, segunda: pause } },
      'segunda',
    ),
  ).toBe(fault)
})

test.each([
  ['America/Sao_Paulo', '2027-01-04', '10:00'],
  ['Europe/Madrid', '2027-01-04', '14:00'],
  ['Europe/Madrid', '2027-07-05', '15:00'],
])('in %s, on %s, ten in São Paulo is %s', (zone, day, time) => {
  vi.stubEnv('TZ', zone)
  onTestFinished(() => void vi.unstubAllEnvs())
  expect(tenInSaoPaulo(new Date(day))).toBe(time)
})
