import { expect, test } from 'vitest'
import { gradeIn, optionIn } from './number.ts'

test.each([
  ['2', 2],
  [' *5* ', 5],
  ['4.5', 4],
  ['2 estrelas', 2],
  ['⭐⭐', 2],
  ['⭐️⭐️⭐️ demorou', 3],
  ['nota 5!', 5],
  ['5, adorei', 5],
  ['5 muito bom', 5],
  ['1\nficou frio', 1],
  ['5 o atendimento foi ótimo', 5],
  ['1 não gostei', 1],
  ['5 great service!', 5],
  ['4 muy buena atención', 4],
  ['2 a 3 bolos', undefined],
  ['2 bolos, por favor', undefined],
  ['2 bombons e 3 ameixas', undefined],
  ['3 ou 4 dias?', undefined],
  ['2?', undefined],
  ['5%', undefined],
  ['2.500', undefined],
  ['4h', undefined],
  ['10', undefined],
  ['6', undefined],
  ['-1', undefined],
  ['⭐⭐⭐⭐⭐⭐', undefined],
  ['Vocês abrem dia 2', undefined],
  ['', undefined],
])('the grade in %j is %j', (text, grade) => {
  expect(gradeIn(text)).toBe(grade)
})

test.each([
  ['2', 'Preço alto'],
  ['*2*', 'Preço alto'],
  ['2 preço', 'Preço alto'],
  ['2 - Preço alto', 'Preço alto'],
  ['2 horas de espera', undefined],
  ['3', undefined],
  ['Preço', undefined],
])('the reason chosen by %j is %j', (text, option) => {
  expect(optionIn(text, ['Demora', 'Preço alto'])).toBe(option)
})
