import { expect, test } from 'vitest'
import { isOnlyGreeting, readBookingReply } from './booking.ts'

test.each([
  ['OI', true],
  ['  olá  ', true],
  ['Oi, tudo bem? 😊', true],
  ['Boa noite!!!', true],
  ['👍👍👍', true],
  ['sim?', true],
  ['Olá, quero agendar', false],
  ['vejo isso depois', false],
  ['amanhã às 15h', false],
])('"%s" is only a greeting: %s', (message, expected) => {
  expect(isOnlyGreeting(message)).toBe(expected)
})

test.each([
  ['2', 'quero ver meu horário', 2, 0.95],
  ['Categoria 3.', 'preciso CANCELAR', 3, 0.95],
  ['-1', 'posso ir aí amanhã', 1, 0.8],
  ['1', 'vou amanhã', 1, 0.7],
  ['1', ' vou amanhã ', 1, 0.8],
  ['0', 'quero agendar', -1, 0],
  ['12', 'quero agendar', -1, 0],
  ['agendar', 'bom preço', -1, 0],
])('the reply "%s" to "%s" is category %d with %d', (reply, message, semanticallyMatchedIndex, confidenceScore) => {
  expect(readBookingReply(reply, message)).toEqual({ semanticallyMatchedIndex, confidenceScore })
})
