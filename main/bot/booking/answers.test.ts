import { expect, test } from 'vitest'
import type { Turn } from '../turn.ts'
import { chosenNumber, isLeaving, isYes, wishFrom } from './answers.ts'

const heard = (text: string, isVoiceNote: boolean) =>
  ({ text, heard: [{ words: text, isVoiceNote }] }) as Partial<Turn> as Turn
const typed = (text: string) => heard(text, false)
const spoken = (text: string) => heard(text, true)

test.each([
  [typed('2'), 2],
  [typed(' 12 '), 12],
  [typed('3 por favor'), 3],
  [typed('dois'), undefined],
  [spoken('dois.'), 2],
  [spoken('a opção três'), 3],
  [spoken('número 4!'), 4],
  [spoken('uma'), 1],
  [spoken('o segundo.'), 2],
  [spoken('a terceira opção, por favor.'), 3],
  [spoken('um segundo...'), undefined],
  [spoken('hum...'), undefined],
])('$text is the number %s', (turn, number) => {
  expect(chosenNumber(turn)).toBe(number)
})

test('only the word itself confirms or leaves, and a transcript may end it with a full stop', () => {
  expect(['sim', 'sim ', 'sim.', 'simpatia'].map(typed).map(isYes)).toEqual([true, false, false, false])
  expect(['sim.', 'sim!', 'sim, pode ser.'].map(spoken).map(isYes)).toEqual([true, true, false])
  const leaving = [typed('sair'), spoken('sair.'), typed('esquece\nsair'), typed('quero sair')]
  expect(leaving.map(isLeaving)).toEqual([true, true, true, false])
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
