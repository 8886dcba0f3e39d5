/*
 * Pins down which obstacle wins when a time has several, and where the customer goes on from
 * there. `answerTo` lays the stubs of a case over a calendar that accepts everything, asks for one
 * fixed time and keeps the stage and the text of the refusal. Sentences come back as their name
 * and facts, so the cases do not depend on the wording.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { newSettings } from '../../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { settings } from '../../../state.ts'
import type { Calendar, Sentences, Visit } from '../calendar.ts'
import type { Appointment, Booking } from '../types.ts'
import { slotAt, slotRefusal } from './slot.ts'

// Both limits are relative to now. From this noon the time asked for lies 15 days ahead: too far
// for a limit of one week, too soon for a lead of three months.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-05T12:00:00-03:00') }))

const refused = (mensagem: string) => () => ({ success: false, mensagem })
const accepted = () => ({ success: true })
/**
 * Each case overrides just the checks that it wants to fail.
 */
const open: Partial<Calendar> = { checksBreak: accepted, checksHours: accepted, isFree: async () => true }

/** Says which sentence was chosen, and with which facts. */
const sentences = new Proxy({} as Sentences, {
  get:
    (_, name) =>
    (...facts: unknown[]) =>
      [name, ...facts].join(' '),
})

async function answerTo(changes: Partial<InstanceSettings>, calendar: Partial<Calendar>, moved?: Appointment) {
  const instance = { ...newSettings(), ...changes }
  settings.set('loja', instance)
  const visit = {
    turn: { instanceId: 'loja' },
    booking: { etapa: moved ? 'remarcar-hora' : 'hora' } as Booking,
    calendar: { sentences, ...open, ...calendar },
    instance,
  } as Visit
  // The day and hour are the same in every case, so only settings, calendar and `moved` make a
  // difference.
  const refusal = await slotRefusal(visit, slotAt(visit, '2026-03-20', '14:00'), moved)
  return refusal && [(refusal.next as Booking).etapa, refusal.says]
}

const farAway = { DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO: '1 semana' }
const tooLate = { TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO: '3 meses' }
const closed = { checksHours: refused('Fechado') }
/**
 * A list in place of `true` stands for a taken time and holds the hours that are still free.
 */
const taken = { isFree: async () => ['15:00', '16:00'] }

test('a time is refused for the first reason in order, and each leads back to what can be changed', async () => {
  // Closed and taken at once: the reason that comes out shows which check goes first.
  const all = { ...closed, ...taken }
  expect(await answerTo({ ...farAway, ...tooLate }, { ...all, checksBreak: refused('Almoço') })).toEqual([
    'hora',
    'inBreak Almoço',
  ])
  expect(await answerTo({ ...farAway, ...tooLate }, all)).toEqual(['data', 'tooFar 1 semana'])
  expect(await answerTo(tooLate, all)).toEqual(['data', 'tooSoon 3 meses'])
  expect(await answerTo({}, all)).toEqual(['data', 'Fechado'])
  // The list is one single fact, and `join` turns it into text with bare commas, hence no space
  // after 15:00.
  expect(await answerTo({}, taken)).toEqual(['hora', 'taken 14:00 15:00,16:00'])
  expect(await answerTo({}, {})).toBeUndefined()
})

test('an appointment that is moved goes back to its new day', async () => {
  // Its presence alone switches the expected stages to those that begin with `remarcar`.
  const moved = { id: 1 } as Appointment
  expect(await answerTo({}, closed, moved)).toEqual(['remarcar-data', 'Fechado'])
  expect(await answerTo({}, taken, moved)).toEqual(['remarcar-hora', expect.stringContaining('taken')])
})
