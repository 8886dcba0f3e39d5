import { expect, test } from 'vitest'
import type { FlowRecord } from '../../../shared/settings.ts'
import { paint, pdfSaying, voiceNote } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'
import type { Sendable } from '../../../simulator/whatsapp/index.ts'

/** A shop that has answered Ana. */
async function shop() {
  const world = await createWorld({ settings: { OPENAI_KEY: 'key' }, answers: ['Respondi.'] })
  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('Tem bolo?')
  await world.passes('20s')
  return Object.assign(world, { ana })
}

const vcard = 'BEGIN:VCARD\nVERSION:3.0\nFN:Bia\nTEL;type=CELL;waid=5511977776666:+55 11 97777-6666\nEND:VCARD'
const bia: Sendable = { contacts: { displayName: 'Bia', contacts: [{ displayName: 'Bia', vcard }] } }
const poll: Sendable = { poll: { name: 'Qual bolo?', values: ['Cenoura', 'Fubá'] } }
const product = { productId: '1', title: 'Bolo de fubá', currencyCode: 'BRL', priceAmount1000: 45_000 }
const pix = { payment_settings: [{ type: 'pix_static_code', pix_static_code: { key: 'loja@example.com' } }] }

test.each<[string, Sendable]>([
  ['a product of the catalogue', { content: { productMessage: { product } } }],
  [
    'a Pix key',
    {
      content: {
        interactiveMessage: {
          nativeFlowMessage: { buttons: [{ name: 'payment_info', buttonParamsJson: JSON.stringify(pix) }] },
        },
      },
    },
  ],
  ['a video note', { video: Buffer.from('a cake'), ptv: true }],
  ['a poll', poll],
  ['a sticker', { sticker: Buffer.from('a cake') }],
  ['a contact card', bia],
])('the owner who has sent %s is not interrupted', async (_, content) => {
  const { ana, owner, passes } = await shop()
  await owner.to(ana).sends(content)
  await ana.writes('Quero!')
  await passes('1m')
  expect(ana.inbox.map(({ from }) => from)).toEqual(['app', 'owner'])
})

const location = { degreesLatitude: -23.5, degreesLongitude: -46.6 }

test.each<[string, Sendable]>([
  ['a text', { content: { conversation: 'Tem bolo?' } }],
  ['a text with a link', { content: { extendedTextMessage: { text: 'Tem bolo? https://loja.example' } } }],
  ['a text behind its context', { content: { messageContextInfo: {}, conversation: 'Tem bolo?' } }],
  ['a location', { location }],
  ['a live location', { content: { liveLocationMessage: location } }],
  ['a picture', { image: paint('um bolo') }],
  ['a voice note', { audio: voiceNote('Tem bolo?'), ptt: true }],
  ['a video', { video: Buffer.from('\0\0\0\x18ftypmp42') }],
  ['a document', { document: pdfSaying('Tem bolo?'), mimetype: 'application/pdf', fileName: 'pedido.pdf' }],
])('a customer who sends %s is answered', async (_, content) => {
  const { ana, passes } = await shop()
  await ana.sends(content)
  await passes('1m')
  expect([ana.received.length, ana.reads.length]).toEqual([2, 2])
})

test.each<[string, Sendable]>([
  ['a poll', poll],
  ['a sticker', { sticker: Buffer.from('a cake') }],
  ['a contact card', bia],
])('%s of a customer stays unread on the owner’s phone', async (_, content) => {
  const { ana, passes } = await shop()
  await ana.sends(content)
  await passes('1m')
  expect([ana.received.length, ana.reads.length]).toEqual([1, 1])
})

test('a word of the owner’s that stands under a picture is a customer’s remark', async () => {
  const { ana, passes, saveSettings } = await shop()
  const flow = { id: '1', palavraChave: 'bolo', webhookUrl: 'http://127.0.0.1:1' }
  await saveSettings({ FLUXO_ATIVO: true, FLUXOS: [flow as FlowRecord] })
  for (const caption of ['Bolo', 'Desativar IA']) {
    await ana.sends({ image: paint('um bolo'), caption })
    await passes('1m')
  }
  expect(ana.received).toEqual(Array(3).fill('Respondi.'))
})

test.each(['the owner', 'a customer'])('%s who reacts, edits or deletes says nothing new', async who => {
  const { ana, owner, passes, models } = await shop()
  const chat = who === 'the owner' ? owner.to(ana) : ana
  const key = { id: ana.history[0]!.id, remoteJid: ana.lid, fromMe: who !== 'the owner' }
  for (const content of [{ react: { text: '👍', key } }, { text: 'Tem pão?', edit: key }, { delete: key }])
    await chat.sends(content)
  await passes('1m')
  expect(models.requests).toHaveLength(1)
  await ana.writes('Tem bolo de fubá?')
  await passes('20s')
  expect(models.requests).toHaveLength(2)
})
