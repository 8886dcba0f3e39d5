import { expect, test } from 'vitest'
import { isOnlyGreeting, readBookingReply } from './booking.ts'

test.each([
  ['OI', true],
  ['  olá  ', true],
  ['Oi, tudo bem? 😊', true],
  ['Boa noite!!!', true],
  ['Bom dia pessoal, tudo bem com vocês?', true],
  ['Oi, tem alguém aí?', true],
  ['👍👍👍', true],
  ['sim?', true],
  ['Hi, good morning! How are you?', true],
  ['¡Hola, buenas tardes!', true],
  ['Cita', false],
  ['Olá, quero agendar', false],
  ['Oi, tem alguém aí para amanhã?', false],
  ['vejo isso depois', false],
  ['amanhã às 15h', false],
])('"%s" is only a greeting: %s', (message, expected) => {
  expect(isOnlyGreeting(message)).toBe(expected)
})

test.each([
  ['2', 'quero ver meu horário', 2],
  ['Categoria 3.', 'CANCELAR', 3],
  ['-1', 'posso ir aí amanhã', 1],
  ['1', 'book', 1],
  ['1', 'tem hr?', 1],
  ['1', 'fit me in?', 1],
  ['3', 'desmarca', 3],
  ['1', 'agéndame', 1],
  ['1', 'corte hj', 1],
  ['1', 'vou passar', undefined],
  ['0', 'quero agendar', undefined],
  ['12', 'quero agendar', undefined],
  ['agendar', 'que bom preço', undefined],
])('the reply "%s" to "%s" is category %s', (reply, message, category) => {
  expect(readBookingReply(reply, message)).toBe(category)
})
