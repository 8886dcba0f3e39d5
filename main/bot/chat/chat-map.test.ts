import { expect, test } from 'vitest'
import { ChatMap } from './index.ts'

test('where thousands write, the chat that has been silent for longest is forgotten first', () => {
  const latest = new ChatMap<string>(2)
  for (const name of ['ana', 'bia', 'ana', 'caio']) latest.set({ instanceId: 'default', chatId: name }, 'Oi')
  expect(
    latest
      .entries('default')
      .map(([name]) => name)
      .sort(),
  ).toEqual(['ana', 'caio'])
})
