import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { createWorld } from '../../../simulator/testing.ts'

const NUMBER = '5511988887777'

/** A shop that has answered Ana, whose number WhatsApp does not name yet. */
async function shop(settings: Partial<InstanceSettings> = {}) {
  const world = await createWorld({
    settings: { OPENAI_KEY: 'key', AUTO_CONNECT_WHATSAPP: true, ...settings },
    answers: ['Olá!'],
  })
  const ana = world.phone(NUMBER, 'Ana')
  ana.addressing = 'hidden'
  const asks = async (text: string) => {
    await ana.writes(text)
    await world.passes('30s')
  }
  await asks('Oi')
  const startsAgain = async () => {
    await world.restarts()
    await world.passes('30s')
  }
  return Object.assign(world, { ana, asks, startsAgain })
}

test.each(['before', 'after'])(
  'who was with the owner stays with him when his number becomes known %s a restart',
  async when => {
    const { ana, asks, owner, startsAgain } = await shop()
    await owner.to(ana).writes('Eu cuido disso, Ana.')
    if (when === 'before') ana.addressing = 'lid'
    await asks('Obrigada!')
    await startsAgain()
    ana.addressing = 'lid'
    await asks('Quanto custa?')
    expect(ana.received).toEqual(['Olá!', 'Eu cuido disso, Ana.'])
  },
)

test('who hides no number stays with the owner when a campaign asks for him', async () => {
  const { ana, asks, owner } = await shop()
  ana.addressing = 'lid'
  await owner.to(ana).writes('Eu cuido disso, Ana.')
  const { lineOf } = await import('../chat/index.ts')
  const { recognize } = await import('../numbers/index.ts')
  vi.spyOn(lineOf('default').session!, 'hiddenIdOf').mockImplementation(async chatId => chatId)
  await recognize({ instanceId: 'default', chatId: `${NUMBER}@s.whatsapp.net` })
  await asks('Obrigada! E quanto custa?')
  expect(ana.received).toEqual(['Olá!', 'Eu cuido disso, Ana.'])
})

test('a number that becomes known while an answer is being found parts no conversation', async () => {
  const { ana, asks, passes, models } = await shop()
  models.script([{ answer: 'R$ 10.', delay: 8000 }, 'Até 18h.'])
  await ana.writes('Quanto custa?')
  await passes('15s')
  ana.addressing = 'lid'
  await asks('Até que horas?')
  expect(ana.received).toEqual(['Olá!', 'R$ 10.', 'Até 18h.'])
  const bodies = models.requests.map(({ body }) => body as { previous_response_id?: string })
  expect(bodies.map(body => Boolean(body.previous_response_id))).toEqual([false, true, true])
})

test('a number that becomes known between two first messages brings one answer to both', async () => {
  const { passes, models, phone } = await shop()
  const bia = phone('5511977776666', 'Bia')
  bia.addressing = 'hidden'
  await bia.writes('Oi')
  await passes('2s')
  bia.addressing = 'lid'
  await bia.writes('Tem pão?')
  await passes('30s')
  expect(bia.received).toEqual(['Olá!'])
  expect(models.requests.at(-1)!.body).toMatchObject({ input: expect.stringMatching(/oi\ntem pão\?/) })
})

test('the owner who writes when the number has become known cuts off the answer that is being found', async () => {
  const { ana, owner, passes, models } = await shop()
  models.script([{ answer: 'R$ 10.', delay: 8000 }])
  await ana.writes('Quanto custa?')
  await passes('15s')
  ana.addressing = 'lid'
  await owner.to(ana).writes('Para você, R$ 9.')
  await passes('1m')
  expect(ana.received).toEqual(['Olá!', 'Para você, R$ 9.'])
})

test.each(['before', 'after'])(
  'what a customer has said counts for the number that becomes known %s a restart',
  async when => {
    const { home, ana, asks, passes, startsAgain } = await shop({
      ANALYTICS_HABILITADO: true,
      FOLLOW_UP: 'habilitada',
      OPT_OUT_FOLLOWUP: 'habilitada',
    })
    await passes('31m')
    await asks('2')
    if (when === 'before') ana.addressing = 'lid'
    await asks('Demorou muito')
    await asks('Não desejo receber alertas')
    await startsAgain()
    ana.addressing = 'lid'
    await asks('Oi')
    const kept = async (name: string) => JSON.parse(await readFile(join(home, 'pexa-gpt-auth', name), 'utf8'))
    expect(await kept('avaliacoes.json')).toMatchObject([{ numero: NUMBER, nota: 2, motivo: 'Demorou muito' }])
    expect(await kept('followUp.json')).toMatchObject([{ numero: `${NUMBER}@s.whatsapp.net`, status: 'OPT-OUT' }])
    expect(await kept('settings.json')).toMatchObject({ BLACKLIST_DISPARO_INTELIGENTE: [NUMBER] })
  },
)
