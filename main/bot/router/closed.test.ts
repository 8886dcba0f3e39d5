import { expect, test } from 'vitest'
import { createWorld, passesUntil } from '../../../simulator/testing.ts'
import { stepsOf } from '../followup/testing.ts'

/** A shop that answers and reminds, and some customers who have written there in the evening. */
async function shopInTheEvening() {
  const world = await createWorld({
    now: '2027-01-04T20:00:00-03:00',
    settings: {
      OPENAI_KEY: 'key',
      AUTO_CONNECT_WHATSAPP: true,
      FOLLOW_UP: 'habilitada',
      MODEL_FOLLOWUP: 'texto-fixo',
      OPT_OUT_FOLLOWUP: 'desabilitada',
      TABEL_FOLLOW_UP: stepsOf(['1h', 'Ainda quer o bolo?'], ['8h', 'O bolo está acabando!']),
    },
    answers: ['Olá!'],
  })
  const names = ['Ana', 'Bia', 'Caio', 'Davi', 'Eva'] as const
  const [ana, bia, caio, davi, eva] = names.map((name, digit) => world.phone(`551198888777${digit}`, name))
  const customers = { ana: ana!, bia: bia!, caio: caio!, davi: davi!, eva: eva! }
  for (const customer of Object.values(customers)) await customer.writes('Oi')
  await world.passes('1m')
  return { ...world, ...customers, customers: Object.values(customers) }
}

test('what is written at night, while the application is closed, counts in the morning', async () => {
  const { ana, bia, caio, davi, eva, customers, owner, ...world } = await shopInTheEvening()
  await world.saveSettings({ OPT_OUT_FOLLOWUP: 'habilitada' })
  await world.passes('3h')
  const before = customers.map(({ received }) => received.length)
  expect(before).toEqual([2, 2, 2, 2, 2])
  await world.restarts(async () => {
    await world.clock.jumps('8h')
    await ana.writes('Não desejo receber alertas!')
    await bia.writes('Já comprei')
    await owner.to(caio).writes('Fechado, Caio! Separei para você.')
    await davi.writes('Tem de milho?')
    await world.clock.jumps('1h')
  })
  await world.passes('2h')
  expect(customers.map(({ received }) => received.slice(2))).toEqual([
    [],
    [],
    ['Fechado, Caio! Separei para você.'],
    [],
    [expect.stringContaining('O bolo está acabando!')],
  ])
  expect(davi.reads).toHaveLength(1)
  expect(eva.received).toHaveLength(3)
})

test('where the owner has answered on Saturday, the assistant that is opened on Monday is silent', async () => {
  const now = '2027-01-08T17:00:00-03:00'
  const settings = { OPENAI_KEY: 'key', AUTO_CONNECT_WHATSAPP: true, HORAS_PARA_REATIVAR_IA: '72' }
  const world = await createWorld({ now, settings, answers: ['Respondi.'] })
  const [ana, bia] = [world.phone('5511988887777', 'Ana'), world.phone('5511977776666', 'Bia')]
  await ana.writes('Oi')
  await world.passes('1m')
  await world.restarts(async () => {
    await world.clock.jumps('17h')
    await bia.writes('Oi')
    await world.clock.jumps('5m')
    for (const customer of [ana, bia]) await world.owner.to(customer).writes('Sou a Clara.')
    await world.clock.jumps('46h')
  })
  await world.passes('1m')
  for (const customer of [ana, bia]) await customer.writes('Fica pronto hoje?')
  await world.passes('1m')
  expect([ana.received, bia.received]).toEqual([['Respondi.', 'Sou a Clara.'], ['Sou a Clara.']])
})

test('who writes while the application that was opened in the morning still waits for the internet is answered', async () => {
  const { ana, bia, network, ...world } = await shopInTheEvening()
  await world.restarts(async () => {
    await network.goesDown()
    await world.clock.jumps('12h')
    await bia.writes('Abrem às oito?')
    await world.clock.jumps('1m')
  })
  await world.passes('20m')
  await ana.writes('Tem bolo?')
  await world.passes('20m')
  network.comesBack()
  await world.passes('2m')
  expect([ana, bia].map(({ received }) => received)).toEqual([['Olá!', 'Olá!'], ['Olá!']])
})

test.each(['restarts', 'crashes'] as const)(
  'when the application %s, no question is lost, and an answer that it cuts off comes again',
  async end => {
    const { ana, bia, caio, davi, eva, owner, ...world } = await shopInTheEvening()
    world.models.script(['Olá! Temos bolo de milho. Temos bolo de fubá. Temos pão de queijo. Quer um?'])
    for (const customer of [ana, bia]) await customer.writes('O que tem hoje?')
    await passesUntil(world, () => ana.received.length >= 3)
    for (const customer of [caio, davi]) await customer.writes('O que tem hoje?')
    await world.passes('1s')
    await world[end](async () => {
      await world.clock.jumps('5m')
      await eva.writes('O que tem hoje?')
      await owner.to(bia).writes('Oi Bia, sou a Clara.')
      await owner.to(davi).writes('Oi Davi, sou a Clara.')
    })
    await world.passes('2m')
    const answer = ['Olá!', 'Temos bolo de milho.', 'Temos bolo de fubá.', 'Temos pão de queijo.', 'Quer um?']
    expect(ana.received.slice(1)).toEqual([...answer.slice(0, 3), ...answer])
    expect([caio, eva].map(({ received }) => received.slice(1))).toEqual([answer, answer])
    expect(bia.received.at(-1)).toBe('Oi Bia, sou a Clara.')
    expect(davi.received.slice(1)).toEqual(['Oi Davi, sou a Clara.'])
  },
)

test('an answer that a dead line holds up is given anew by the next start', async () => {
  const { ana, network, ...world } = await shopInTheEvening()
  await network.instances.get('default')!.goesDead()
  await ana.writes('O que tem hoje?')
  await world.passes('20s')
  world.models.script(['Temos bolo.'])
  await world.restarts()
  await world.passes('1m')
  expect(ana.received).toEqual(['Olá!', 'Temos bolo.'])
})
