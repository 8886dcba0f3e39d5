import { expect, test } from 'vitest'
import { normalizePhoneNumber } from '../../../shared/phone-numbers.ts'
import { formatPhoneNumber, isPhoneNumberMatch, removeNineFromPhoneNumber } from './facilities.ts'

const cases: [written: string, short: string, national: string][] = [
  ['+55 (21) 98765-4321', '552187654321', '2187654321'],
  ['5521987654321@s.whatsapp.net', '552187654321', '2187654321'],
  ['55 21 8765 4321', '552187654321', '2187654321'],
  ['55 21 3456-7890', '552134567890', '2134567890'],
  ['(21) 98765-4321', '21987654321', '21987654321'],
  ['55 98765 4321', '55987654321', '987654321'],
  ['+351 912 345 678', '351912345678', '351912345678'],
  ['0055 21 98765 4321', '005521987654321', '005521987654321'],
  ['sem número', '', ''],
]

test.each(cases)('%s is compared without the ninth digit of Brazil', (written, short, national) => {
  expect(removeNineFromPhoneNumber(written)).toBe(short)
  expect(formatPhoneNumber(written)).toBe(short && `${short}@c.us`)
  expect(normalizePhoneNumber(written)).toBe(national)
})

test.each([
  ['+55 (21) 98765-4321', true],
  ['552187654321@c.us', true],
  ['(21) 98765-4321', false],
  ['5521987654322', false],
])('the chat of 55 21 98765 4321 belongs to the list number %s: %s', (number, matches) => {
  expect(isPhoneNumberMatch('5521987654321@s.whatsapp.net', number)).toBe(matches)
})
