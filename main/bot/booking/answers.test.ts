import { expect, test } from 'vitest'
import { entryCalled, personMentioned, wishFrom } from './answers.ts'

const services = ['Corte', 'Corte e barba', 'Luzes', 'Corte infantil', 'Hidratação profunda'].map(name => ({ name }))

test.each([
  ['luzes', 3],
  ['Quero o corte, por favor', 1],
  ['corte barba', 2],
  ['a hidratação', 5],
  ['barba', undefined],
  ['corte na sexta', undefined],
  ['', undefined],
])('%j calls the service %s', (text, entry) => {
  expect(entryCalled(services, text)).toBe(entry)
})

const people = ['Helena Lima', 'Rogério Costa', 'Ana Costa'].map(name => ({ name }))

test.each([
  ['a Dra. Helena amanhã às 15h', 'Helena Lima'],
  ['Ana Costa', 'Ana Costa'],
  ['o Costa', undefined],
  ['desconto', undefined],
])('%j mentions of the staff %s', (text, name) => {
  expect(personMentioned(people, text)?.name).toBe(name)
})

test.each([
  ['14/01/2027 15:00', { day: '2027-01-14', hour: '15:00' }],
  ['14/01/2027, às 15:00.', { day: '2027-01-14', hour: '15:00' }],
  ['Data: 14/01/2027', { day: '2027-01-14' }],
  ['15:00', { hour: '15:00' }],
  ['31/02/2027 25:00', {}],
  ['não', {}],
])('a model that answers "%s" has found %o', (answer, wish) => {
  expect(wishFrom(answer)).toEqual(wish)
})
