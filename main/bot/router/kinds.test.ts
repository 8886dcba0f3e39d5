import { expect, test } from 'vitest'
import { createWorld } from '../../../simulator/testing.ts'
import type { Phone, Sendable } from '../../../simulator/whatsapp/index.ts'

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
const place: Sendable = { location: { degreesLatitude: -23.5, degreesLongitude: -46.6, name: 'Praça da Sé' } }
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

test.each<[string, (ana: Phone) => Promise<unknown>, string]>([
  [
    'a cart',
    ana => ana.orders({ name: 'Bolo de fubá', quantity: 2, price: 45 }, { name: 'Café', quantity: 1, price: 5 }),
    '[pedido pelo catálogo: itens: 3, r$ 95,00]\n- 2 × bolo de fubá\n- 1 × café',
  ],
  [
    'a link',
    ana => ana.sends({ content: { extendedTextMessage: { text: 'https://a.example/1 tem?', title: 'Bolo de fubá' } } }),
    '"bolo de fubá"]\nhttps://a.example/1 tem?',
  ],
  ['a link that shows nothing', ana => ana.writes('https://a.example/1'), '[você não abre links'],
  [
    'a question about an advertisement',
    ana =>
      ana.sends({
        content: {
          extendedTextMessage: {
            text: 'Quanto custa?',
            contextInfo: { externalAdReply: { title: 'Bolo de fubá', body: 'Só hoje' } },
          },
        },
      }),
    '"bolo de fubá, só hoje"]\nquanto custa?',
  ],
  ['a contact card', ana => ana.sends(bia), '[contato: bia, +55 11 97777-6666]'],
  ['a location', ana => ana.sends(place), '[localização: praça da sé, -23.5, -46.6]'],
  ['a poll', ana => ana.sends(poll), '[enquete: qual bolo?\n- cenoura\n- fubá]'],
  [
    'a button',
    ana => ana.sends({ content: { buttonsResponseMessage: { selectedDisplayText: 'Quero de fubá' } } }),
    'quero de fubá',
  ],
  [
    'a question about a product',
    ana =>
      ana.sends({
        content: {
          extendedTextMessage: {
            text: 'Quero este!',
            contextInfo: { stanzaId: 'A1', quotedMessage: { productMessage: { product } } },
          },
        },
      }),
    '[produto do catálogo: bolo de fubá, r$ 45,00]',
  ],
])('a customer who sends %s is answered by a model that knows what it says', async (_, sends, words) => {
  const { ana, passes, models, saveSettings } = await shop()
  await saveSettings({ MENSAGEM_PARA_ENVIAR_QUANDO_RECEBER_TIPO_DESCONHECIDO: '' })
  await sends(ana)
  await passes('20s')
  expect(ana.received).toEqual(['Respondi.', 'Respondi.'])
  const { input } = models.requests.at(-1)!.body as { input: string }
  expect(input.toLowerCase().replaceAll('\u00a0', ' ')).toContain(words)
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

test('what a customer corrects or deletes counts as he has left it, though nobody answers a correction', async () => {
  const { ana, passes, models } = await shop()
  const [first, second] = await ana.writes('Tem bolo de fubá hoje?', 'Que demora!')
  const keyOf = ({ id }: { id: string }) => ({ id, remoteJid: ana.lid, fromMe: true })
  await ana.sends({ text: 'Tem bolo de fubá amanhã?', edit: keyOf(first!) })
  await ana.sends({ delete: keyOf(second!) })
  await passes('20s')
  const asked = () => (models.requests.at(-1)!.body as { input: string }).input
  expect(asked()).toMatch(/tem bolo de fubá amanhã\?$/)

  const [order] = await ana.writes('Quero 2')
  await passes('1m')
  await ana.sends({ text: 'Quero 3', edit: keyOf(order!) })
  await passes('1m')
  await ana.writes('Quanto dá?')
  await passes('20s')
  expect(asked()).toMatch(/corrigiu.*Quero 3.*quanto dá\?$/s)
})
