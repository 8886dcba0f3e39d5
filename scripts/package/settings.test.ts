import { generateKeyPairSync } from 'node:crypto'
import { expect, test, vi } from 'vitest'

test('a private key that was put in the place of its file is not shown', async () => {
  const key = generateKeyPairSync('ed25519').privateKey.export({ type: 'pkcs8', format: 'pem' })
  vi.stubEnv('PEXARO_UPDATE_URL', 'https://loja.example')
  vi.stubEnv('PEXARO_UPDATE_KEY', String(key))
  const { packageSettings } = await import('./settings.ts')
  expect(packageSettings).toThrow(/^PEXARO_UPDATE_KEY has to be the path of a file\.$/)
})
