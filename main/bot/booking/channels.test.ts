import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createWorld } from '../../../simulator/testing.ts'

test('who set up an installed Pexaro is sent to the file that updates leave alone', async () => {
  const { window, home } = await createWorld({ paired: false })
  vi.stubEnv('PEXARO_STARTER', 'pexaro')
  onTestFinished(() => void vi.unstubAllEnvs())
  expect(await window.call('booking-setup')).toMatchObject({ file: join(home, '.pexaro', '.env') })
})
