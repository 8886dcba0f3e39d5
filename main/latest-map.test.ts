import { expect, test } from 'vitest'
import { LatestMap } from './latest-map.ts'

test('who is set again and again stays while strangers come, and takes no longer than anybody', () => {
  const chats = new LatestMap<string, number>()
  const start = process.threadCpuUsage()
  for (let number = 0; number < 300_000; number++) {
    if (number % 10 === 0) chats.set(`stranger ${number}`, number)
    chats.set('Ana', number)
  }
  expect(process.threadCpuUsage(start).user).toBeLessThan(1_000_000)
  expect([chats.get('Ana'), chats.get('stranger 0'), chats.get('stranger 299990')]).toEqual([
    299_999,
    undefined,
    299_990,
  ])
  expect(chats.size).toBeLessThanOrEqual(10_000)
})
