import { expect, test } from 'vitest'
import { nationalNumber } from './business.ts'
import { assuntoDoAgendamento } from './note.ts'

test.each([
  ['Sobre: Corte nome: Ana', 'Corte'],
  ['Sobre:Corte', 'Corte'],
  ['\n  Observação: Oi\n  Sobre: Corte\n\nNome: Ana', 'Corte Nome: Ana'],
  ['Sobre: Corte\r\ne barba empresa: X', 'Corte e barba'],
  ['Sobre: Renome: x', 'Re'],
  ['Sobre: A Sobre: B', 'A Sobre: B'],
  ['Sobre: email_cliente: x', ''],
  ['sobre: Corte', ''],
  [null, ''],
])('an appointment with the note %j is called "%s"', (note, title) => {
  expect(assuntoDoAgendamento(note)).toBe(title)
})

test.each([
  ['5511988887777', '11988887777'],
  ['551188887777', '11988887777'],
  ['5555955551234', '55955551234'],
  ['12025550123', '12025550123'],
])('Tavrel knows the customer %s as %s', (number, known) => {
  expect(nationalNumber(`${number}@s.whatsapp.net`)).toBe(known)
})
