import { expect, test } from 'vitest'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { createWorld } from '../../../simulator/testing.ts'

const reminder = (id: number, prompt: string, horas: string): FollowUpStep => ({
  id,
  prompt,
  tempo: { dias: '00', horas, minutos: '00' },
  midia: '',
})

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
      TABEL_FOLLOW_UP: [reminder(1, 'Ainda quer o bolo?', '01'), reminder(2, 'O bolo está acabando!', '08')],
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
