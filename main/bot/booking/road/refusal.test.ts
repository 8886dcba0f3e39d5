import { beforeEach, expect, test, vi } from 'vitest'
import { newSettings } from '../../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { settings } from '../../../state.ts'
import type { Calendar, Sentences, Visit } from '../calendar.ts'
import type { Opening } from '../rules/opening.ts'
import { texts } from '../texts.ts'
import type { Appointment, Booking } from '../types.ts'
import { slotRefusal } from './refusal.ts'

// The distance and lead limits are measured from now, so the clock stands still: the wish for 20
// March at 14:00 is 15 days and two hours ahead.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-05T12:00:00-03:00') }))

const workday = { inicio: '09:00', fim: '18:00' }
const calendarWith = (hours: Opening['hours'], breaks: Opening['breaks'] = {}): Partial<Calendar> => ({
  openingFor: () => ({ hours, breaks, holidays: [] }),
})

/** Says which sentence was chosen, and with which facts. */
const sentences = new Proxy({} as Sentences, {
  get:
    (_, name) =>
    (...facts: unknown[]) =>
      [name, ...facts].join(' '),
})

/** Somebody wants to come on a Friday at 14:00. */
async function answerTo(changes: Partial<InstanceSettings>, calendar: Partial<Calendar>, moved?: Appointment) {
  const record = { ...newSettings(), ...changes }
  // The visit and the shared settings hold the same record, so a lookup by instance id finds the
  // same limits.
  settings.set('loja', record)
  const visit = {
    turn: { instanceId: 'loja' },
    booking: {
      etapa: moved ? 'remarcar-hora' : 'hora',
      data: '2026-03-20',
      hora: '14:00',
      agendamentosGeral: moved ? [moved] : [],
      escolhasUsuarios: moved && 1,
    } as Partial<Booking> as Booking,
    calendar: { sentences, ...calendarWith({ sexta: workday }), isFree: async () => true, ...calendar },
    settings: record,
  } as Visit
  const refusal = await slotRefusal(visit)
  // An undefined outcome passes through as it is, which is how a bookable time shows.
  return refusal && [(refusal.next as Booking).etapa, refusal.says]
}

const farAway = { DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO: '1 semana' }
const tooLate = { TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO: '3 meses' }
/**
 * Open on Mondays only, so the Friday asked for is closed.
 */
const closed = calendarWith({ segunda: workday })
const taken = { isFree: async () => false, hoursLeft: async () => ['15:00', '16:00'] }
const full = { ...taken, hoursLeft: async () => [] }

test('a time is refused for the first reason in order, and each leads back to what can be changed', async () => {
  const all = { ...closed, ...taken }
  // The break ends at 14:00, the very time asked for, and is still expected to count.
  const atLunch = { ...taken, ...calendarWith({}, { sexta: { inicio: '13:00', fim: '14:00' } }) }
  expect(await answerTo({ ...farAway, ...tooLate }, atLunch)).toEqual(['hora', expect.stringContaining('inBreak')])
  expect(await answerTo({ ...farAway, ...tooLate }, all)).toEqual(['data', 'tooFar 1 semana'])
  expect(await answerTo(tooLate, all)).toEqual(['data', 'tooSoon 3 meses'])
  expect(await answerTo({}, all)).toEqual(['data', expect.stringContaining('às sextas')])
  // The `s` flag lets the dot run across the line breaks between the free hours and the question.
  expect(await answerTo({}, taken)).toEqual(['hora', expect.stringMatching(/livres: 15:00, 16:00.*taken 14:00/s)])
  expect(await answerTo({}, full)).toEqual(['data', texts.full])
  expect(await answerTo({}, {})).toBeUndefined()
})

test('an appointment that is moved goes back to its new day', async () => {
  // Without a start or an end its length cannot be worked out, so `lengthOf` falls back on the
  // settings.
  const moved = { id: 1 } as Appointment
  expect(await answerTo({}, closed, moved)).toEqual(['remarcar-data', expect.stringContaining('às sextas')])
  expect(await answerTo({}, taken, moved)).toEqual(['remarcar-hora', expect.stringContaining('taken')])
})
