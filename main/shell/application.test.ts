import { expect, test } from 'vitest'
import { createWorld } from '../../simulator/testing.ts'

test('a page that asks for the token of the service gets that of the installation', async () => {
  const { window } = await createWorld({ paired: false })
  window.send('get-token')
  expect(await window.hears('send-token')).toEqual(['key of the installation'])
})
