import { expect, test } from 'vitest'
import { channels } from '../shared/channels.ts'
import type { World } from './index.ts'
import { createWorld } from './testing.ts'

const instance = ({ network }: World) => network.instances.get('default')!
const asksForConnection = ({ window }: World) => window.send(channels.START_WHATS, 'default')

/** What happens to the line while customers write. */
const troubles: Record<string, (world: World) => unknown> = {
  'it drops': world => instance(world).drops(),
  'it goes dead': world => instance(world).goesDead(),
  async 'the internet is gone for an hour'({ network, passes }) {
    await network.goesDown()
    await passes('1h')
    network.comesBack()
  },
  'WhatsApp restarts it': world => instance(world).closes(515),
  'WhatsApp has trouble itself': world => instance(world).closes(503),
  'WhatsApp wants a newer version': world => instance(world).closes(405),
  'the account is banned for an hour': world => instance(world).closes(402, { code: 101, expire: 3600 }),
  async 'another computer takes it, until the owner takes it back'(world) {
    await instance(world).closes(440)
    await world.passes('1h')
    asksForConnection(world)
  },
  'somebody shows what nobody can read': ({ phone }) => phone('5511977776666').posts(),
  'messages come marked as late ones'(world) {
    instance(world).seemsLate = true
  },
}

test.each(Object.entries(troubles))('every customer has his answer, and once, when %s', async (_, happens) => {
  const answer = 'Custa dez reais. Posso separar um?'
  const answers = [{ contains: 'quanto', answer }, { answer: 'Olá!' }]
  const world = await createWorld({ settings: { OPENAI_KEY: 'key' }, answers })
  const customers = Array.from({ length: 12 }, (_, number) => world.phone(String(5511988880000 + number)))
  await Promise.all(customers.map(customer => customer.writes('Oi')))
  await world.passes('2m')
  const ask = async (from: number) => {
    for (const customer of customers.slice(from, from + 4)) {
      await customer.writes('Quanto custa?')
      await world.passes('3s')
    }
  }
  await ask(0)
  await happens(world)
  await ask(4)
  await world.passes('1m')
  await ask(8)
  await world.passes('2h')
  for (const { received } of customers) expect(received.join(' ')).toBe(`Olá! ${answer}`)
})
