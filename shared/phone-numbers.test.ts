import { expect, test } from 'vitest'
import { importedNumber } from './phone-numbers.ts'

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
