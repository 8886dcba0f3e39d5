/*
 * Checks with tables of cases which id a new step gets and how typed times are brought into their
 * stored form.
 */
import { expect, test } from 'vitest'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { nextFollowUpStepId, storedWait } from './steps.ts'

// Ids may be numbers or text. Beside 1, '2' and 4 the gap at 3 is filled first.
test.each([
  [[], '1'],
  [['2'], '1'],
  [[1, '2', 4], '3'],
])('beside the steps %j a new one gets the id %j', (ids, expected) => {
  expect(nextFollowUpStepId(ids.map(id => ({ id }) as FollowUpStep))).toBe(expected)
})

// Overflow is carried upwards, and 46 days are cut to the longest wait.
test.each([
  [
    ['', '', '1'],
    ['00', '00', '01'],
  ],
  [
    ['0', '0', '90'],
    ['00', '01', '30'],
  ],
  [
    ['1', '23', '60'],
    ['02', '00', '00'],
  ],
  [
    ['46', '0', '0'],
    ['45', '23', '59'],
  ],
  [
    ['0', '0', '-5'],
    ['00', '00', '00'],
  ],
])('the time %j is stored as %j', ([dias, horas, minutos], expected) => {
  const stored = storedWait({ dias: dias!, horas: horas!, minutos: minutos! })
  expect([stored.dias, stored.horas, stored.minutos]).toEqual(expected)
})
