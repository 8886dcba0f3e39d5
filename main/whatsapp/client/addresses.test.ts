import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { WaMessageKey } from '../../../shared/whatsapp.ts'
import { convertLidToPN, extractPhoneNumber, getChatId, isPrivateMessage, isStatusBroadcast } from './addresses.ts'
import { getSenderInfo, getSenderPhoneNumber, isGroupMessage } from './facilities.ts'

const PHONE = '5511988887777@s.whatsapp.net'
const LID = '123456789@lid'
const GROUP = '120363000000000000@g.us'

const message = (key: WaMessageKey) => ({ key })
const getPNForLID = vi.fn(
  async (lid: string): Promise<string | null> => (lid === LID ? `${PHONE.replace('@', ':0@')}` : null),
)
const session = { signalRepository: { lidMapping: { getPNForLID } } }

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  getPNForLID.mockClear()
})
afterEach(() => vi.restoreAllMocks())

const chats: [what: string, key: WaMessageKey, chatId: string | undefined, lookUps: number][] = [
  ['a phone number', { remoteJid: PHONE }, PHONE, 0],
  ['a LID with its phone number beside it', { remoteJid: LID, remoteJidAlt: PHONE }, PHONE, 0],
  ['a LID that the client knows', { remoteJid: LID }, PHONE, 1],
  ['a LID that nobody knows', { remoteJid: '999@lid' }, '999@lid', 1],
  ['a phone number with an unknown LID beside it', { remoteJid: PHONE, remoteJidAlt: '999@lid' }, PHONE, 1],
  ['a group', { remoteJid: GROUP, participant: LID }, GROUP, 0],
  ['no address', {}, undefined, 0],
]

test.each(chats)('the chat of %s', async (_, key, chatId, lookUps) => {
  expect(await getChatId(message(key), session)).toBe(chatId)
  expect(getPNForLID).toHaveBeenCalledTimes(lookUps)
})

test('a LID is kept when it cannot be looked up', async () => {
  expect(await convertLidToPN(LID, undefined)).toBe(LID)
  expect(console.warn).toHaveBeenLastCalledWith(expect.stringMatching(/PN: 123456789@lid$/))
  getPNForLID.mockRejectedValueOnce(new Error('closed'))
  expect(await convertLidToPN(LID, session)).toBe(LID)
  expect(console.error).toHaveBeenCalledWith(expect.stringMatching(/ para PN: 123456789@lid$/), new Error('closed'))
})

const kinds: [key: WaMessageKey, kind: string | undefined][] = [
  // In a private chat the client gives the participant as an empty text.
  [{ remoteJid: PHONE, participant: '' }, 'private'],
  [{ remoteJid: LID }, 'private'],
  [{ remoteJid: PHONE, participant: PHONE }, undefined],
  [{ remoteJid: GROUP, participant: PHONE }, 'group'],
  [{ remoteJid: 'status@broadcast', participant: PHONE }, 'status'],
  [{ remoteJid: 'STATUS@BROADCAST' }, undefined],
  [{}, undefined],
]

test.each(kinds)('a message with the key %o is %s', (key, kind) => {
  const tests = { private: isPrivateMessage, group: isGroupMessage, status: isStatusBroadcast }
  for (const [name, holds] of Object.entries(tests)) expect(holds(message(key))).toBe(name === kind)
})

test.each([
  ['5511988887777:12@s.whatsapp.net', '5511988887777'],
  [LID, '123456789'],
  ['5511988887777-1600000000@g.us', null],
  ['', null],
  [42, null],
])('the number in %s is %s', (address, number) => {
  expect(extractPhoneNumber(address)).toBe(number)
})

test('who wrote in a group is its participant', async () => {
  const inGroup = message({ remoteJid: GROUP, participant: LID })
  expect(await getSenderPhoneNumber(inGroup, session)).toBe('5511988887777')
  expect(await getSenderInfo(inGroup, session)).toEqual({
    phoneNumber: '5511988887777',
    effectiveJid: GROUP,
    chatId: GROUP,
    isGroup: true,
    participant: LID,
    formattedNumber: '551188887777@c.us',
    isLid: true,
  })
})
