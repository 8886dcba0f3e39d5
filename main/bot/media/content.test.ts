import { expect, test } from 'vitest'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { getTextFromMessage } from './content.ts'
import { typedIn } from './received.ts'

const captioned = (caption: string) => ({ documentWithCaptionMessage: { message: { documentMessage: { caption } } } })

test.each<[WaMessage['message'], string | undefined]>([
  [{ conversation: ' Oi\n', extendedTextMessage: { text: 'outro' } }, ' Oi\n'],
  [{ conversation: '', extendedTextMessage: { text: 'Veja isto' } }, 'Veja isto'],
  [{ ephemeralMessage: { message: { conversation: 'Oi' } } }, 'Oi'],
  [{ ephemeralMessage: { message: { extendedTextMessage: { text: 'Oi' } } } }, 'Oi'],
  [captioned('o contrato'), 'o contrato'],
  [captioned(''), undefined],
  [{ ephemeralMessage: { message: captioned('o contrato') } }, 'o contrato'],
  [{ documentMessage: { caption: 'sem embrulho' } }, undefined],
  [{ imageMessage: { caption: 'uma foto' } }, undefined],
  [undefined, undefined],
])('the text of %j is %j', (message, text) => {
  expect(getTextFromMessage({ key: {}, message })).toBe(text)
})

test('a contact card without end holds nobody up', () => {
  const start = process.threadCpuUsage()
  for (const lineEnd of ['\r', '\u2028']) {
    const vcard = `${lineEnd}TEL `.repeat(40_000)
    expect(typedIn({ key: {}, message: { contactMessage: { displayName: 'Bia', vcard } } })).toContain('Bia')
  }
  expect(process.threadCpuUsage(start).user).toBeLessThan(500_000)
})
