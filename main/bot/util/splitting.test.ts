import { expect, test } from 'vitest'
import { splitMessages, splitMessagesIntoLargerParts } from './index.ts'

test.each([
  ['Olá! Tudo bem? Obrigado.', ['Olá!', ' Tudo bem?', ' Obrigado.']],
  ["Ele disse 'Olá. Tudo bem?' e saiu. Ok", ["Ele disse 'Olá. Tudo bem?' e saiu.", ' Ok']],
  ['Ela perguntou "vem?"\nEle disse "vou!" Ok', ['Ela perguntou "vem?"\nEle disse "vou!" Ok']],
  ['Ele gritou "vou!" e foi! "Que bom." Ok', ['Ele gritou "vou!" e foi!', ' "Que bom." Ok']],
  ['A polegada é 1". A outra não.', ['A polegada é 1".', ' A outra não.']],
  ['1. Primeiro\n2. Segundo. Fim', ['1. Primeiro\n2. Segundo.', ' Fim']],
  ['Custa 10.50 reais. Ok', ['Custa 10.50 reais.', ' Ok']],
  ['Custa 1.000.000 reais. Ok', ['Custa 1.000.', '000 reais.', ' Ok']],
  ['Fim.Água', ['Fim.', 'Água']],
  ['Fim.Come', ['Fim.Come']],
  ['Bem... e você?!', ['Bem...', ' e você?!']],
  ['Sr. Silva chegou', ['Sr.', ' Silva chegou']],
  ['Veja https://loja.example/?p=1. Até já! Ok', ['Veja https://loja.example/?p=1. Até já!', ' Ok']],
  ['Em www.loja.com.br! Ou ana.maria@loja.com.br. Ok.', ['Em www.loja.com.br! Ou ana.maria@loja.com.br. Ok.']],
  ['Disse "oi a todos"ana@loja.com.br. Ok.', ['Disse "oi a todos"ana@loja.com.br. Ok.']],
  ['Oi. ', ['Oi.', ' ']],
  ['...Oi', ['Oi']],
  ['?!', []],
  ['', []],
])('%j is cut into %j', (answer, parts) => {
  expect(splitMessages(answer)).toEqual(parts)
})

test('every item of a long list keeps its own number', () => {
  const items = Array.from({ length: 12 }, (_, index) => `${index + 1}. Um pão.`)
  expect(splitMessages(items.join('\n')).map(part => part.trim())).toEqual(items)
})

test('a model that got stuck on one character holds nobody up', () => {
  const start = process.threadCpuUsage()
  for (const run of ['"', "'a", '."', '@', 'a.', 'x']) splitMessages(run.repeat(50_000))
  expect(process.threadCpuUsage(start).user).toBeLessThan(1_000_000)
})

test('sentences are put together up to the limit, and never cut', () => {
  const sentence = (length: number) => ` ${'a'.repeat(length - 2)}.`
  const blocks = (...lengths: number[]) =>
    splitMessagesIntoLargerParts(lengths.map(sentence).join('')).map(({ length }) => length)
  expect(blocks(601, 502, 3)).toEqual([600, 504])
  expect(blocks(500, 500)).toEqual([999])
  expect(blocks(1500, 10)).toEqual([1499, 9])
  expect(splitMessagesIntoLargerParts(' \n ')).toEqual([])
})
