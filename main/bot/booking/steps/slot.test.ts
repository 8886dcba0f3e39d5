import { beforeEach, expect, test, vi } from 'vitest'
import { newSettings } from '../../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { settings } from '../../../state.ts'
import type { Calendar } from '../calendar.ts'
import type { Opening } from '../rules/opening.ts'
import { texts } from '../texts/index.ts'
import type { Appointment, Booking } from '../types.ts'
import type { Visit } from '../visit.ts'
import { refusalOf } from './slot.ts'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-05T12:00:00-03:00') }))

const workday = { inicio: '09:00', fim: '18:00' }
const calendarWith = (hours: Opening['hours'], breaks: Opening['breaks'] = {}): Partial<Calendar> => ({
  openingFor: () => ({ hours, breaks, holidays: [] }),
})

/** Somebody wants to come on a Friday at 14:00. */
async function answerTo(changes: Partial<InstanceSettings>, calendar: Partial<Calendar>, moved?: Appointment) {
  const record = { ...newSettings(), ...changes }
  settings.set('loja', record)
  const booking = { data: '2026-03-20', hora: '14:00', agendamentosGeral: moved ? [moved] : [], escolhasUsuarios: 1 }
  const visit = {
    turn: { instanceId: 'loja' },
    booking: booking as Partial<Booking>,
    calendar: { ...calendarWith({ sexta: workday }), isFree: async () => true, ...calendar },
    settings: record,
    texts: texts.pt,
  } as Visit
  const refusal = await refusalOf(visit)
  return refusal && [(refusal.next as Booking).etapa, refusal.says]
}

const farAway = { DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO: '1 semana' }
const tooLate = { TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO: '24 horas' }
const unknown = { TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO: '3 meses' }
const closed = calendarWith({ segunda: workday })
const taken: Partial<Calendar> = { isFree: async () => ['15:00', '16:00'] }

test('a time is refused for the first reason in order, and each leads back to what can be changed', async () => {
  const all = { ...closed, ...taken }
  const atLunch = { ...taken, ...calendarWith({}, { sexta: { inicio: '13:00', fim: '15:00' } }) }
  expect(await answerTo({ ...farAway, ...unknown }, atLunch)).toEqual(['hora', expect.stringContaining('das 13:00')])
  expect(await answerTo({ ...farAway, ...unknown }, all)).toEqual(['data', expect.stringContaining('7 dias')])
  expect(await answerTo(unknown, all)).toEqual(['data', expect.stringContaining('antecedência')])
  expect(await answerTo(tooLate, all)).toEqual(['data', expect.stringContaining('às sextas')])
  expect(await answerTo({}, taken)).toEqual(['hora', expect.stringMatching(/14:00 não está.*15:00, 16:00/)])
  expect(await answerTo({}, {})).toBeUndefined()
})

test('no hour is offered that would be refused', async () => {
  const atLunch = calendarWith({ sexta: workday }, { sexta: { inicio: '12:00', fim: '13:00' } })
  const isFree = async () => ['08:30', '11:30', '12:30', '13:00', '18:30']
  expect(await answerTo({}, { ...atLunch, isFree })).toEqual(['hora', expect.stringMatching(/: 11:30, 13:00\./)])
})

test('an appointment that is moved goes back to its new day or hour', async () => {
  const moved = { id: 1 } as Appointment
  expect(await answerTo({}, closed, moved)).toEqual(['remarcar-data', expect.stringContaining('às sextas')])
  expect(await answerTo({}, taken, moved)).toEqual(['remarcar-hora', expect.stringContaining('não está disponível')])
})
