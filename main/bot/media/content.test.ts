import { expect, test } from 'vitest'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { getTextFromMessage } from './content.ts'

const captioned = (caption: string) => ({ documentWithCaptionMessage: { message: { documentMessage: { caption } } } })

test.each<[WaMessage['message'], string]>([
  [{ conversation: ' Oi\n', extendedTextMessage: { text: 'outro' } }, ' Oi\n'],
  [{ conversation: '', extendedTextMessage: { text: 'Veja isto' } }, 'Veja isto'],
  [{ ephemeralMessage: { message: { conversation: 'Oi' } } }, 'Oi'],
  [{ ephemeralMessage: { message: { extendedTextMessage: { text: 'Oi' } } } }, 'Oi'],
  [captioned('o contrato'), 'o contrato'],
  [captioned(''), ''],
  [{ ephemeralMessage: { message: captioned('o contrato') } }, 'o contrato'],
  [{ documentMessage: { caption: 'sem embrulho' } }, 'sem embrulho'],
  [{ ephemeralMessage: { message: { imageMessage: { caption: 'uma foto' } } } }, 'uma foto'],
  [{ stickerMessage: {} }, ''],
  [undefined, ''],
])('the text of %j is %j', (message, text) => {
  expect(getTextFromMessage({ key: {}, message })).toBe(text)
})
