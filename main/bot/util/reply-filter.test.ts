import { expect, test } from 'vitest'
import type { WaMessageKey } from '../../../shared/whatsapp.ts'
import { shouldReplyToMessage } from './index.ts'

const CHAT = '5511988887777@s.whatsapp.net'
const answered = new Map([[CHAT, ['old', 'older']]])

const cases: [what: string, key: WaMessageKey, type: string | undefined, isAnswered: boolean][] = [
  ['a text', { id: 'new' }, 'conversation', true],
  ['a text without an id', {}, 'extendedTextMessage', true],
  ['content that begins with its context', { id: 'new' }, 'messageContextInfo', true],
  ['a message that has been answered', { id: 'old' }, 'conversation', false],
  ['a message from the account itself', { id: 'new', fromMe: true }, 'conversation', false],
  ['a status', { id: 'new', remoteJid: 'status@broadcast' }, 'imageMessage', false],
  ['a message in a group', { id: 'new', remoteJid: '1@g.us', participant: CHAT }, 'conversation', false],
  ['a sticker', { id: 'new' }, 'stickerMessage', false],
  ['a message without content', { id: 'new' }, undefined, false],
]

test.each(cases)('%s', (_, key, type, isAnswered) => {
  expect(shouldReplyToMessage({ key: { remoteJid: CHAT, ...key } }, type, answered, CHAT)).toBe(isAnswered)
})
