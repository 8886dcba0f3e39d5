import { expect, test } from 'vitest'
import { blockedBy } from './phone-numbers.ts'

test.each([
  ['5511988887777', '5511988887777', true],
  ['(11) 98888-7777', '5511988887777', true],
  ['+55 11 98888-7777', '551188887777', true],
  ['12025550123', '12025550123', true],
  ['5534600111222', '34600111222', true],
  ['+52 33 1234 5678', '5213312345678', true],
  ['5511988887777', '5521988887777', false],
])('an entry %j of the blacklist blocks %s: %s', (entry, number, isBlocked) =>
  expect(blockedBy([entry])(number)).toBe(isBlocked),
)
