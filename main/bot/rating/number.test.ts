import { expect, test } from 'vitest'
import { gradeIn } from './number.ts'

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
