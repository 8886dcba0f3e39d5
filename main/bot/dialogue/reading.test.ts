import { expect, test } from 'vitest'
import { mayBePassword } from './passwords.ts'
import { answerFrom } from './reading.ts'

const day = { form: 'a data no formato DD/MM/AAAA', or: { VAGAS: 'ele pergunta que dias há' } }

test.each([
  ['07/01/2027', { is: 'value', value: '07/01/2027' }],
  ['"07/01/2027"', { is: 'value', value: '07/01/2027' }],
  ['PERGUNTA.', 'notYet'],
  ['"OUTRO"', 'elsewhere'],
  ['**SIM**', { is: 'yes', value: 'quinta, aceita cartão' }],
  ['VAGAS', { is: 'other', value: 'VAGAS', rest: '' }],
  ['07/01/2027\nTAMBÉM: aceita cartão', { is: 'value', value: '07/01/2027', wish: 'aceita cartão' }],
  ['07/01/2027\n\n**TAMBÉM:** "Aceita cartão?"', { is: 'value', value: '07/01/2027', wish: 'Aceita cartão?' }],
  ['07/01/2027\nTAMBÉM: nada', { is: 'value', value: '07/01/2027' }],
])('the reply %j is understood', (reply, answer) => {
  expect(answerFrom(reply, 'quinta, aceita cartão', day)).toEqual(answer)
})

test.each([
  ['bolo22', true],
  ['abcdef', true],
  ['oi\nB0lo', true],
  ['bolos', false],
  ['2 bolos', false],
  ['obrigada!', false],
])('%j may be a password: %s', (typed, may) => {
  expect(mayBePassword(typed)).toBe(may)
})

test('nobody holds the others up with an endless word or line', () => {
  const start = process.threadCpuUsage()
  mayBePassword(`${'9'.repeat(60_000)} x`)
  for (const run of ['\n', ' ', '"']) answerFrom(`a${run.repeat(60_000)}a`, 'sim', day)
  expect(process.threadCpuUsage(start).user).toBeLessThan(500_000)
})
