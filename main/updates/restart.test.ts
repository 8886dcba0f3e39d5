import { expect, test, vi } from 'vitest'
import { DAY_MS } from '../../shared/units.ts'
import { createWorld } from '../../simulator/testing.ts'

/** A shop whose computer has a new version. */
async function shop() {
  const world = await createWorld({ settings: { OPENAI_KEY: 'key' }, answers: ['Olá!', 'Até 18h.'] })
  world.window.close()
  const { mayRestart } = await import('./restart.ts')
  return { world, ana: world.phone('5511988887777', 'Ana'), restart: vi.fn(mayRestart) }
}

test('a new version waits until customers have their answers, and answers what they write while it starts', async () => {
  const { world, ana, restart } = await shop()
  await ana.writes('Oi')
  await world.network.goesDown()
  void restart()
  await world.passes('1h')
  expect(restart).not.toHaveResolved()
  world.network.comesBack()
  await world.passes('5m')
  expect(ana.received).toEqual(['Olá!'])
  expect(restart).toHaveResolved()

  await world.restarts()
  await ana.writes('Até que horas abrem?')
  await world.passes('30s')
  expect(ana.received).toEqual(['Olá!', 'Até 18h.'])

  // As a new version may do; the one before it then goes on.
  await world.crashes()
  await world.passes('30s')
  expect(world.network.instances.get('default')!.status).toBe('open')

  await world.restarts()
  await world.passes('30s')
  expect(world.network.instances.get('default')!.status).toBe('close')
})

test('a new version cuts no conversation short, and leaves a chat to the person or the flow that looks after it', async () => {
  const { world, ana, restart } = await shop()
  const { setChatFluxo } = await import('../bot/chat/index.ts')
  setChatFluxo('caio', 'vendas')
  const bia = world.phone('5511977776666', 'Bia')
  for (const customer of [ana, bia]) await customer.writes('Oi')
  void restart()
  await world.passes('10m')
  // Somebody corrects this computer's date.
  world.network.computerIsAhead(DAY_MS)
  await world.clock.jumps(DAY_MS)
  await world.owner.to(ana).writes('Aqui é a Maria. Volto logo!')
  await world.passes('29m')
  expect(restart).not.toHaveResolved()
  await world.passes('2m')
  expect(restart).toHaveResolved()

  await world.restarts()
  await world.passes('30s')
  await world.owner.to(bia).writes('Aqui é a Maria.')
  for (const customer of [ana, bia]) await customer.writes('Obrigada, espero')
  await world.passes('1m')
  expect([...ana.received, ...bia.received]).toEqual([
    'Olá!',
    'Aqui é a Maria. Volto logo!',
    'Até 18h.',
    'Aqui é a Maria.',
  ])
  const { getChatFluxo } = await import('../bot/chat/index.ts')
  expect(getChatFluxo('caio')).toBe('vendas')
})
