import * as v from 'valibot'
import { expect, test } from 'vitest'
import { servicesAnswer } from './records.ts'
import { lengthOf } from './times.ts'

test.each([
  [{ duration: '1.5', duration_type: 'hour' }, 90],
  [{ duration: 45, duration_type: 'minute' }, 45],
  [{ duration: null, duration_type: 'minute' }, 60],
  [{ duration: 2 }, 60],
  [{}, 60],
])('a service with %j takes %i minutes', (length, minutes) => {
  const { services } = v.parse(servicesAnswer, { services: [{ id: 1, name: 'Corte', ...length }] })
  expect(lengthOf(services[0]!)).toBe(minutes)
})
