import { expect, test, vi } from 'vitest'
import { clientLogger } from './logger.ts'

test('the log hears of each kind of complaint once an hour, and nothing of the messages that it comes with', () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const print = vi.spyOn(console, 'error').mockReturnValue()
  const secret = { message: { conversation: 'Minha senha é 1234' }, privKey: 'key' }
  for (const id of [1, 2])
    clientLogger.error({ ...secret, err: new Error('Bad MAC') }, `failed to decrypt message ${id}`)
  clientLogger.child({}).error('stream errored out')
  const lines = [/failed to decrypt message 1 \(Bad MAC\)$/, /stream errored out$/]
  expect(print.mock.calls).toEqual(lines.map(line => [expect.stringMatching(line)]))
  vi.advanceTimersByTime(3_600_001)
  clientLogger.error(secret, 'failed to decrypt message 3')
  expect(print).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
  vi.restoreAllMocks()
})
