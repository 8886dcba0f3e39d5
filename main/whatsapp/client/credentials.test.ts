import { expect, test, vi } from 'vitest'
import { openCredentials } from './credentials.ts'

test('closed credentials have written what they were given before, and write nothing more', async () => {
  const disk = Promise.withResolvers<void>()
  const written: string[] = []
  const write = async (file: string) => {
    await disk.promise
    written.push(file)
  }
  const state = { creds: {}, keys: { set: vi.fn(() => write('keys')) } } as never
  const credentials = await openCredentials('folder', async () => ({ state, saveCreds: () => write('creds') }))

  void credentials.save()
  void credentials.state.keys.set({})
  const closing = credentials.close()
  void credentials.save()
  disk.resolve()
  await closing
  expect(written).toEqual(['creds', 'keys'])
})
