import { expect, test } from 'vitest'
import { gradeIn, optionIn } from './number.ts'

test.each([
  ['2', 2, ''],
  [' *5* ', 5, ''],
  ['4.5', 4, ''],
  ['Five!', 5, ''],
  ['Cinco.', 5, ''],
  ['quero cinco', undefined],
  ['nota 5!', 5, ''],
  ['les doy un 5', 5, ''],
  ['I’d give it a 4', 4, ''],
  ['5 out of 5!', 5, ''],
  ['2 estrelas', 2, ''],
  ['Cinco estrelas, as professoras são ótimas.', 5, 'as professoras são ótimas.'],
  ['nota quatro', 4, ''],
  ['Nota 10!', 5, ''],
  ['nota dez, super rápidos', 5, 'super rápidos'],
  ['Um atendimento ótimo', undefined],
  ['⭐⭐', 2, ''],
  ['⭐️⭐️⭐️ demorou', 3, 'demorou'],
  ['5, obrigada! 😊', 5, ''],
  ['1 Não resolveu meu problema', 1, 'Não resolveu meu problema'],
  ['5 Rápido e eficiente', 5, 'Rápido e eficiente'],
  ['5, quero 2 kits, pode separar', 5, 'quero 2 kits, pode separar'],
  ['1\nficou frio', 1, 'ficou frio'],
  ['2 bolos para amanhã?\n5', 5, '2 bolos para amanhã?'],
  ['3:30 works for me', undefined],
  ['5pm tomorrow?', undefined],
  ['2h de espera', undefined],
  ['2x por semana quanto fica?', undefined],
  ['3ª feira vocês abrem?', undefined],
  ['2a feira dá?', undefined],
  ['3/4 ou 4/4 essa música?', undefined],
  ['4/5', 4, ''],
  ['10', undefined],
  ['6', undefined],
  ['-1', undefined],
  ['⭐⭐⭐⭐⭐⭐', undefined],
  ['Vocês abrem dia 2', undefined],
  ['', undefined],
])('%j gives %j stars and says %j', (text, nota, remark = '') => {
  expect(gradeIn(text)).toEqual(nota && { nota, remark })
})

test.each([
  ['2', 'Preço alto'],
  ['*2*', 'Preço alto'],
  ['2 preço', 'Preço alto'],
  ['2 - foi caro', 'Preço alto'],
  ['Opção dois, por favor', 'Preço alto'],
  ['o segundo', 'Preço alto'],
  ['quero dois', undefined],
  ['2 horas de espera', undefined],
  ['3', undefined],
  ['Preço', undefined],
])('the reason chosen by %j is %j', (text, option) => {
  expect(optionIn(text, ['Demora', 'Preço alto'])).toBe(option)
})

test('who answers with an endless word holds nobody up', () => {
  const start = process.threadCpuUsage()
  gradeIn('a'.repeat(60_000))
  expect(process.threadCpuUsage(start).user).toBeLessThan(500_000)
})
