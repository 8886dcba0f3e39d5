import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { convertMarkdownLinks, convertToISODate, formatMessageForAI, getCurrentFormattedDate } from './texts.ts'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-12-26T03:05:09Z') }))
afterEach(() => void vi.useRealTimers())

test('a model reads who writes, and when it was in São Paulo', () => {
  const received = 'Mensagem recebida em 26/12/2026, 00:05:09: oi'
  expect(formatMessageForAI({ currentMessage: 'oi', chatName: 'Ana' })).toBe(`Nome do contato: Ana\n${received}`)
  expect(formatMessageForAI({ currentMessage: 'oi', chatName: '' })).toBe(received)
})

test('records keep the time of the computer', () => {
  vi.setSystemTime(new Date(2025, 0, 1, 0, 0, 1))
  expect(getCurrentFormattedDate()).toBe('01/01/2025 00:00:01')
  expect(convertToISODate('01/01/2025 00:00:01')).toEqual(new Date())
})

test.each([
  [
    'Veja [Site](https://a.example/b) e [o\nmapa](http://c.example).',
    'Veja Site: https://a.example/b e o\nmapa: http://c.example.',
  ],
  ['[Escreva](mailto:a@b.example) ou [veja](/preços)', '[Escreva](mailto:a@b.example) ou [veja](/preços)'],
  [
    '[a] [b](c) [Ver [x]](d) [](http://e) [f](http://g [h](https://i?j[]=1)',
    '[a] [b](c) [Ver [x]](d) [](http://e) [f](http://g h: https://i?j[]=1',
  ],
])('links of %j', (text, converted) => {
  expect(convertMarkdownLinks(text)).toBe(converted)
})

test('a text full of brackets holds nobody up', () => {
  const start = process.threadCpuUsage()
  for (const run of ['[', '[a](http://x', '](http://', '[a](']) convertMarkdownLinks(run.repeat(50_000))
  expect(process.threadCpuUsage(start).user).toBeLessThan(1_000_000)
})
