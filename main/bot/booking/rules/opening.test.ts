import { beforeEach, expect, test, vi } from 'vitest'
import { newSettings } from '../../../../shared/defaults.ts'
import type { Weekday, WeekdayHours } from '../../../../shared/settings.ts'
import { openingOf as ownersOpening } from '../google/opening.ts'
import type { TavrelBusiness } from '../tavrel/index.ts'
import { openingOf as staffsOpening } from '../tavrel/opening.ts'
import { texts } from '../texts/index.ts'
import {
  nextOpenDay,
  verificarDisponibilidadeData,
  verificarDisponibilidadeDataHora,
  verificarSeEstaNoHorarioDePausa,
} from './opening.ts'

// A Thursday, 21:30 in São Paulo.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-06T00:30:00Z') }))

const at = (day: string, hour: string) => `${day}T${hour}:00.000-03:00`

/** The hours of an owner's shop; a day without any is closed. */
function openOn(hours: Partial<Record<Weekday, [inicio: string, fim: string]>>, pause?: WeekdayHours) {
  const shop = newSettings()
  for (const [day, [inicio, fim]] of Object.entries(hours) as [Weekday, [string, string]][]) {
    shop.DIAS_ATIVOS[day] = true
    shop.HORARIOS[day] = { inicio, fim }
    if (pause) shop.HORARIOS_PAUSA[day] = pause
  }
  return ownersOpening(shop)
}

test('a shop says on which days it serves', () => {
  const opening = openOn({ quinta: ['08:00', '18:00'], sabado: ['08:00', '12:00'] })
  const answerTo = (day: string) => verificarDisponibilidadeData(day, opening, texts.pt)
  expect(answerTo('2026-03-05')).toBeUndefined()
  expect(answerTo('2026-03-04')).toContain('datas passadas')
  expect(answerTo('2026-03-10')).toBe('Não atendemos às terças. Dias disponíveis:\n5 - Quinta\n7 - Sábado')
})

test('the next day on which the shop is open stands as an example', () => {
  const holidays = ['2026-03-11']
  expect(nextOpenDay({ ...openOn({ quarta: ['08:00', '18:00'] }), holidays })).toBe('2026-03-18')
  expect(nextOpenDay(openOn({}))).toBe('2026-03-06')
})

test.each<[string, string, string, boolean]>([
  ['08:00', '18:00', '07:59', false],
  ['08:00', '18:00', '08:00', true],
  ['08:00', '18:00', '18:00', true],
  ['08:00', '18:00', '18:01', false],
  ['22:00', '02:00', '23:00', false],
])('a shop that opens at %j and closes at %j books %s: %s', (inicio, fim, hour, isOpen) => {
  const refusal = verificarDisponibilidadeDataHora(at('2026-03-09', hour), openOn({ segunda: [inicio, fim] }), texts.pt)
  expect(refusal).toEqual(isOpen ? undefined : expect.stringContaining(`${inicio} às ${fim}`))
})

test('nobody books what has begun already, and a late evening belongs to its own day', () => {
  const opening = openOn({ quinta: ['00:00', '23:59'] })
  const refusals = ['21:29', '21:30', '23:30'].map(hour =>
    verificarDisponibilidadeDataHora(at('2026-03-05', hour), opening, texts.pt),
  )
  expect(refusals).toEqual([expect.stringContaining('passados'), undefined, undefined])
})

test.each<[string, string, string, boolean]>([
  ['12:00', '13:00', '11:59', false],
  ['12:00', '13:00', '12:00', true],
  ['12:00', '13:00', '13:00', false],
  ['12:00', '13:00', '12:59', true],
  ['12:00', '', '12:00', false],
  ['', '13:00', '12:00', false],
  [':', ':', '00:00', false],
])('a break from %j to %j holds up %s: %s', (inicio, fim, hour, isPause) => {
  const opening = openOn({ segunda: ['00:00', '23:59'] }, { inicio, fim })
  const refusal = verificarSeEstaNoHorarioDePausa(at('2026-03-09', hour), opening, texts.pt)
  expect(refusal).toEqual(isPause ? expect.stringContaining('das 12:00 até 13:00') : undefined)
})

const business = {
  dadosWorkingDaysMasterTavrel: [
    { day: 2, staff_id: 8, start: '07:00', end: '10:00' },
    { day: 2, staff_id: 7, start: '08:30', end: '18:00' },
    { day: '4', staff_id: 7, start: '08:30:00', end: '18:00:00' },
    { day: 1, staff_id: 8, start: '08:00', end: '18:00' },
    { day: 6, staff_id: 7 },
    { day: 7, staff_id: 7, start: null, end: null },
  ],
  dadosWorkingTimesMasterTavrel: [
    { day: 2, start: '12:00:00', end: '13:00:00' },
    { day: 2, start: '15:00', end: '16:00' },
  ],
  holidaysMasterTavrel: ['2026-3-11', '2026-4-6'],
} as Partial<TavrelBusiness> as TavrelBusiness

test.each([
  ['2026-03-04', '10:00', 'passadas'],
  ['2026-03-11', '10:00', 'feriado'],
  ['2026-04-06', '10:00', 'feriado'],
  ['2026-03-08', '10:00', 'Não atendemos aos domingos. Dias disponíveis:\n2 - Segunda\n4 - Quarta'],
  ['2026-03-13', '10:00', 'Não atendemos às sextas'],
  ['2026-03-14', '10:00', 'aos sábados'],
  ['2026-03-09', '08:29', '08:30 às 18:00'],
  ['2026-03-09', '18:01', '08:30 às 18:00'],
  ['2026-03-09', '12:30', 'das 12:00 até 13:00'],
  ['2026-03-09', '15:30', undefined],
  ['2026-03-18', '08:30', undefined],
])('a member of staff at Tavrel who is asked for %s at %s answers %j', (day, hour, refusal) => {
  const opening = staffsOpening(business, 7)
  const start = at(day, hour)
  const answer =
    verificarDisponibilidadeData(day, opening, texts.pt) ??
    verificarSeEstaNoHorarioDePausa(start, opening, texts.pt) ??
    verificarDisponibilidadeDataHora(start, opening, texts.pt)
  expect(answer).toEqual(refusal && expect.stringContaining(refusal))
})
