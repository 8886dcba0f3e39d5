import { expect, test, vi } from 'vitest'
import { connections } from './on-demand.ts'

test('what could not be loaded at first is loaded with the next attempt', async () => {
  let isHeld = true
  vi.doMock('./connection.ts', () => {
    if (isHeld) throw new Error('EBUSY')
    return { connectWhatsApp: () => {} }
  })
  await expect(connections()).rejects.toThrow()
  isHeld = false
  expect(await connections()).toHaveProperty('connectWhatsApp')
})
