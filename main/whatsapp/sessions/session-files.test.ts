import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { initAuthCreds, proto, type SignalDataSet, useMultiFileAuthState } from 'baileys'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openSentMessages } from '../client/sent-messages.ts'
import { cleanDirectory } from './session-files.ts'

test('a log-out removes the pairing, as the client has written it, and nothing else', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const folder = mkdtempSync(join(tmpdir(), 'session-files-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const own = ['arquivos', 'campanhas.json', 'session notes.txt', 'settings.json', 'settings.json.1790000000000.bak']
  mkdirSync(join(folder, 'arquivos'))
  for (const name of own.slice(1)) writeFileSync(join(folder, name), '{}')

  const { state, saveCreds } = await useMultiFileAuthState(folder)
  const { signedIdentityKey } = initAuthCreds()
  const keys = { 'pre-key': { 1: signedIdentityKey }, session: { '5511:1/2.0': Buffer.from('key') } }
  await Promise.all([saveCreds(), state.keys.set(keys as SignalDataSet)])
  openSentMessages(folder, proto).keep('3EB0', { conversation: 'Olá!' })
  expect(readdirSync(folder)).toHaveLength(own.length + 4)

  await cleanDirectory(folder)
  expect(readdirSync(folder).sort()).toEqual(own)
})
