import { expect, test } from 'vitest'
import { blockedBy, importedNumber, withCountry } from './phone-numbers.ts'

test.each([
  ['5511999999999', '5511999999999'],
  ['11999999999', '5511999999999'],
  ['+55 (11) 99999-9999', '+5511999999999'],
  ['(51) 3333-4444', '555133334444'],
  ['55 99999-9999', '5555999999999'],
  ['+1 202 555 0123', '+12025550123'],
  ['351912345678', '351912345678'],
  ['Ana: 11 98888-7777\r', '5511988887777'],
  ['99999-9999', undefined],
  ['+55 1199', undefined],
  ['Telefone', undefined],
  ['', undefined],
])('%j is imported as %s', (written, number) => expect(importedNumber(written)).toBe(number))

test.each([
  ['55 1234 5678', '5213399990000', '525512345678'],
  ['(202) 555-0123', '13055550123', '12025550123'],
  ['1-202-555-0123', '13055550123', '12025550123'],
  ['11 98888-7777', '13055550123', '5511988887777'],
  ['(51) 3333-4444', '5511988887777', '555133334444'],
])('%j is typed in the shop of %s for %s', (written, shop, number) => expect(withCountry(written, shop)).toBe(number))

test.each([
  ['(11) 99999-9999', '5511999999999'],
  ['+1 202 555 0123', '12025550123'],
  ['5511999999999@s.whatsapp.net', '5511999999999'],
  ['+123456789', undefined],
  ['1234567890123456', undefined],
])('%j is %s to WhatsApp', (written, number) => expect(withCountry(written)).toBe(number))

test.each([
  ['5511988887777', '5511988887777', true],
  ['(11) 98888-7777', '5511988887777', true],
  ['+55 11 98888-7777', '551188887777', true],
  ['12025550123', '12025550123', true],
  ['5534600111222', '34600111222', true],
  ['+52 33 1234 5678', '5213312345678', true],
  ['55 1234 5678', '5215512345678', true],
  ['(202) 555-0123', '12025550123', true],
  ['5511988887777', '5521988887777', false],
])('an entry %j of the blacklist blocks %s: %s', (entry, number, isBlocked) =>
  expect(blockedBy([entry])(number)).toBe(isBlocked),
)
