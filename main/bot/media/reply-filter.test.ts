import { expect, test } from 'vitest'
import type { WaMessage, WaMessageKey } from '../../../shared/whatsapp.ts'
import { shouldReplyToMessage } from './index.ts'

const CHAT = '5511988887777@s.whatsapp.net'
const text = { conversation: 'Oi' }
const image = { url: 'https://mmg.whatsapp.net/1' }

const cases: [what: string, key: WaMessageKey, message: WaMessage['message'], isAnswered: boolean][] = [
  ['a text', {}, text, true],
  ['a text behind its context', {}, { messageContextInfo: {}, ...text }, true],
  ['a picture that disappears', {}, { ephemeralMessage: { message: { imageMessage: image } } }, true],
  ['a captioned document', {}, { documentWithCaptionMessage: { message: { documentMessage: image } } }, true],
  ['a message from the account itself', { fromMe: true }, text, false],
  ['a status', { remoteJid: 'status@broadcast' }, text, false],
  ['a message in a group', { remoteJid: '1@g.us', participant: CHAT }, text, false],
  ['a sticker', {}, { stickerMessage: image }, false],
  ['a contact', {}, { contactMessage: { displayName: 'Ana' } }, false],
  ['a message without content', {}, undefined, false],
]

test.each(cases)('%s', (_, key, message, isAnswered) => {
  expect(shouldReplyToMessage({ key: { remoteJid: CHAT, id: '1', ...key }, message })).toBe(isAnswered)
})
