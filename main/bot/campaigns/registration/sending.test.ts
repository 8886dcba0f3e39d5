import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { MINUTE_MS } from '../../../../shared/units.ts'
import { passesUntil } from '../../../../simulator/testing.ts'
import { localTime, type Shop, shopWith } from '../testing.ts'

const offer = 'Bolo por R$ 10!'

async function register(shop: Shop): Promise<void> {
  const boss = shop.phone('5511977770000', 'Dona')
  const file = { document: Buffer.from('PDF'), mimetype: 'application/pdf', fileName: 'Preços.pdf' }
  const [day, hour] = localTime(new Date(shop.clock.now().getTime() + 30 * MINUTE_MS)).split('T') as [string, string]
  const start = `${day.split('-').reverse().join('/')} ${hour}`
  const contacts = shop.campaign.numeros.join('\n')
  for (const answer of ['disparo', 'bolo1', 'sim', file, offer, '2', contacts, start, '2', '1', 'sim']) {
    await (typeof answer === 'string' ? boss.writes(answer) : boss.sends(answer))
    await shop.passes('1m')
  }
}

test('a careful campaign from the owner’s phone reaches 200 customers once, through a crash and a limit', async () => {
  const shop = await shopWith(200, {
    settings: { SENHA_DISPARO_IA: 'Bolo1' },
    answers: Array.from({ length: 300 }, (_, place) => ({
      kind: 'rewording',
      answer: `Temos bolo por R$ 10${'!'.repeat(place)}`,
    })),
  })
  const { home, customers, network, passes, crashes, stored } = shop
  const reached = () => customers.filter(({ inbox }) => inbox.length > 0).length
  await register(shop)
  await passes('90m')
  const path = join(home, 'pexa-gpt-auth', 'campanhas.json')
  const before = await readFile(path)
  const sent = reached()
  expect(sent).toBeGreaterThan(10)
  await passesUntil(shop, () => reached() > sent)
  // The number was not recorded any more.
  await writeFile(path, before)
  await crashes()
  await passes('1h')
  expect(reached()).toBeGreaterThan(sent + 1)

  network.limits.strangersPerDay = 0
  await passes('30m')
  network.limits.strangersPerDay = Infinity
  const limited = reached()
  await passes('20h')
  expect(reached()).toBe(limited)
  expect(await stored()).toMatchObject([{ status: 'em aguardo' }])

  await passes('2d')
  const once = [
    { text: expect.stringMatching(/^Temos bolo por R\$ 10!*$/) },
    { fileName: expect.stringMatching(/\.pdf$/) },
  ]
  expect(customers.map(({ inbox }) => inbox)).toMatchObject(Array(200).fill(once))
  expect(new Set(customers.map(({ received }) => received[0])).size).toBe(200)
  expect(await stored()).toMatchObject([{ status: 'concluido' }])
})
