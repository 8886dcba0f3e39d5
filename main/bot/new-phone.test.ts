import { expect, test } from 'vitest'
import { channels } from '../../shared/channels.ts'
import type { Phone } from '../../simulator/whatsapp/index.ts'
import { type Shop, shopWith } from './campaigns/testing.ts'
import { stepsOf } from './followup/testing.ts'

/** The account leaves its phone, and another one scans its code. */
async function changesPhone({ network, window, passes }: Shop, from: Phone, to: Phone): Promise<void> {
  window.forgets()
  await from.unlinks('default')
  await window.hears(channels.START_WHATS)
  await to.scans(network.instances.get('default')!.qr!)
  await passes('10s')
}

test('customers hear from no other phone what the shop has begun on one, until they or the owner want it', async () => {
  const shop = await shopWith(4, {
    settings: {
      FOLLOW_UP: 'habilitada',
      MODEL_FOLLOWUP: 'texto-fixo',
      TABEL_FOLLOW_UP: stepsOf(['2h', 'Ainda quer o bolo?']),
      ANALYTICS_HABILITADO: true,
    },
    answers: ['Olá!'],
  })
  const { customers, owner, campaign, add, passes, window } = shop
  const [ana, bia] = customers as [Phone, Phone]
  const newPhone = shop.phone('5521966665555', 'Loja nova')
  const heard = (phone: Phone) => customers.map(customer => customer.to(phone).received.map(text => text.trim()))
  for (const customer of [ana, bia]) await customer.writes('Oi')
  await passes('1m')
  await add({ intervaloMensagens: 600, numeros: campaign.numeros.slice(2) })
  await passes('1m')
  const before = [['Olá!'], ['Olá!'], [campaign.mensagem], []]
  expect(heard(owner)).toEqual(before)

  await changesPhone(shop, owner, newPhone)
  await passes('24h')
  expect(heard(newPhone)).toEqual([[], [], [], []])
  await bia.to(newPhone).writes('Oi')
  window.send('UPDATE_CAMPANHA', { instanceId: 'default', campanha: campaign })
  await passes('24h')
  const [toAna, toBia, ...toOthers] = heard(newPhone)
  expect([toAna, toOthers]).toEqual([[campaign.mensagem], [[], [campaign.mensagem]]])
  expect(toBia).toEqual(expect.arrayContaining(['Olá!', 'Ainda quer o bolo?']))
  // Nor does the assistant remember there what they said to another phone.
  expect(JSON.stringify(shop.models.requests)).not.toContain('previous_response_id')
  expect(heard(owner)).toEqual(before)

  await changesPhone(shop, newPhone, owner)
  await passes('24h')
  expect(heard(owner)).toEqual([['Olá!', 'Ainda quer o bolo?'], ...before.slice(1)])
})
