import { mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { proto } from 'baileys'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openSentMessages, SENT_MESSAGES } from './sent-messages.ts'

let folder: string
const open = () => openSentMessages(folder, proto)
const text = (conversation: string) => ({ conversation })

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  folder = mkdtempSync(join(tmpdir(), 'pexaro-'))
})
afterEach(() => {
  vi.useRealTimers()
  rmSync(folder, { recursive: true })
})

const passes = (hours: number) => vi.setSystemTime(Date.now() + hours * 3_600_000)

test('what was sent is found for three days, also after a restart, and only under its whole id', async () => {
  open().keep('3EB0AA', text('Olá Ana!'))
  open().keep('3EB0BB', text('Custa R$ 10.'))
  passes(71)
  open().keep('3EB0CC', text('Até amanhã!'))
  const find = async (id: string) => (await open().find(id))?.conversation
  expect([await find('3EB0AA'), await find('3EB0BB')]).toEqual(['Olá Ana!', 'Custa R$ 10.'])
  expect([await find('AA'), await find(''), await find('3EB0')]).toEqual([undefined, undefined, undefined])
  passes(48)
  open().keep('3EB0DD', text('Bom dia!'))
  expect([await find('3EB0AA'), await find('3EB0CC')]).toEqual([undefined, 'Até amanhã!'])
})

test('the files belong to their owner alone, and do not grow without end', () => {
  const { keep } = open()
  const long = text('x'.repeat(1_000_000))
  let largest = 0
  for (let count = 0; count < 30; count++) {
    keep(`3EB0${count}`, long)
    const [day] = readdirSync(join(folder, SENT_MESSAGES))
    const { size, mode } = statSync(join(folder, SENT_MESSAGES, day!))
    expect(mode & 0o777).toBe(0o600)
    largest = Math.max(largest, size)
  }
  expect(largest).toBeLessThan(20_000_000)
})
