import { expect, test } from 'vitest'
import type { RatingRecord } from '../../../shared/ratings.ts'
import { historyOf, reasonsOf, summaryOf } from './summary.ts'

const rating = (nota: number, motivo: string | null = null, data = '05/01/2027') =>
  ({ nota, motivo, data }) as RatingRecord

test('the share of each grade and of happy customers', () => {
  const { notas, ...summary } = summaryOf([rating(5), rating(4), rating(1, 'Demora')])
  expect(notas.map(({ percentual }) => percentual)).toEqual([33, 33, 0, 0, 33])
  expect(summary).toEqual({ total: 3, positivas: 2, mediaPositiva: 67 })
  expect(summaryOf([])).toMatchObject({ total: 0, mediaPositiva: 0, notas: Array(5).fill({ percentual: 0 }) })
})

test.each([
  ['one day', '2027-01-05', '2027-01-05', ['05/01 1 2']],
  ['over the end of a year', '2026-12-31', '2027-01-01', ['31/12 0 1', '01/01 0 0']],
  ['the dates the wrong way round', '2027-01-04', '2027-01-02', ['04/01 0 0', '05/01 1 2']],
  ['an emptied date', '', '2027-01-05', []],
  ['a year that is still being typed', '0202-01-01', '2027-01-05', []],
])('the history of %s', (_, from, to, days) => {
  const ratings = [rating(4, null, '31/12/2026'), rating(3), rating(4), rating(5)]
  const history = historyOf(ratings, from, to)
  expect(history.map(day => `${day.data.slice(0, 5)} ${day.notas1a3} ${day.notas4a5}`)).toEqual(days)
})

test('the most frequent reasons come first, whatever customers write', () => {
  const typed = ['Preço', 'constructor', 'Demora', 'Demora', '__proto__', '3', 'b', 'a', 'a']
  const ratings = [rating(5), ...typed.map(motivo => rating(2, motivo))]
  const { names, shown } = reasonsOf(ratings)
  expect(names).toEqual(['3', 'Demora', 'Preço', '__proto__', 'a', 'b', 'constructor'])
  expect(shown.map(({ motivo }) => motivo)).toEqual(['Demora', 'a', '3', 'Preço', 'constructor', '__proto__'])
  expect(reasonsOf(ratings, 'Preço').shown).toEqual([{ motivo: 'Preço', quantidade: 1, percentual: 10 }])
  expect(reasonsOf([rating(5), rating(4), rating(1, 'Demora')]).shown[0]!.percentual).toBe(33.3)
})
