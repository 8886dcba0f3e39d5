import { expect, test } from 'vitest'
import { isAboutAppointments, isOnlyGreeting } from './booking.ts'

test.each([
  ['OI', true],
  ['  olá  ', true],
  ['Oi, tudo bem? 😊', true],
  ['Boa noite!!!', true],
  ['sim?', true],
  ['👍👍👍', true],
  ['Olá, quero agendar', false],
  ['vejo isso depois', false],
  ['amanhã às 15h', false],
])('"%s" is only a greeting: %s', (message, expected) => {
  expect(isOnlyGreeting(message)).toBe(expected)
})

test.each([
  ['2', 'quero ver meu horário', true],
  ['Categoria 3.', 'CANCELAR', true],
  ['3', 'Cancel', true],
  ['4', 'Reschedule', true],
  ['1', 'Un turno', true],
  ['-1', 'posso ir aí amanhã', true],
  ['1', 'vou passar', false],
  ['0', 'quero agendar', false],
  ['12', 'quero agendar', false],
  ['agendar', 'que bom preço', false],
])('the reply "%s" to "%s" finds a matter of appointments: %s', (reply, message, expected) => {
  expect(isAboutAppointments(reply, message)).toBe(expected)
})
