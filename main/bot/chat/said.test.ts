import { expect, test } from 'vitest'
import { channels } from '../../../shared/channels.ts'
import type { AiEngine } from '../../../shared/settings.ts'
import type { WorldOptions } from '../../../simulator/index.ts'
import { createWorld } from '../../../simulator/testing.ts'

const keys = { OPENAI_KEY: 'key', GEMINI_KEY: 'key', GROK_API_KEY: 'key' }

/** A shop, Ana, and what the model reads when she writes. */
async function shopAndAna({ settings, ...options }: WorldOptions = {}) {
  const world = await createWorld({ settings: { ...keys, ...settings }, ...options })
  const ana = world.phone('5511988887777', 'Ana')
  async function told(question: string): Promise<string> {
    await ana.writes(question)
    await world.passes('30s')
    return JSON.stringify(world.models.requests.at(-1)!.body)
  }
  return Object.assign(world, { ana, told })
}

test.each<{ AI_SELECTED: AiEngine; repeats: number }>([
  { AI_SELECTED: 'GPT', repeats: 0 },
  { AI_SELECTED: 'GEMINI', repeats: 1 },
  { AI_SELECTED: 'GROK', repeats: 1 },
])('$AI_SELECTED knows what was said without it, and reads it once', async ({ AI_SELECTED, repeats }) => {
  const { ana, owner, told, passes, window } = await shopAndAna({ settings: { AI_SELECTED }, answers: ['Separado!'] })
  const { chat } = await import('../sending/index.ts')
  await passes('2s')
  const offer = chat('default', `${ana.number}@s.whatsapp.net`).say('Bolo por R$ 10!', { unasked: 'offer' })
  await passes('10s')
  expect(await offer).toBe(true)
  await owner.to(ana).writes('Também temos de milho.')
  const timesIn = (request: string) =>
    ['Bolo por R$ 10!', 'Também temos de milho.'].map(text => request.split(text).length - 1)
  expect(timesIn(await told('Quero!'))).toEqual([1, 1])
  expect(timesIn(await told('E um pão?'))).toEqual([repeats, repeats])
  await window.call(channels.RESET_CHATS, 'default')
  expect(timesIn(await told('Oi'))).toEqual([0, 0])
})

test('the assistant goes on knowing what a customer has agreed on with a person, in the order in which it was said', async () => {
  const { ana, owner, passes, told } = await shopAndAna({ settings: { HORAS_PARA_REATIVAR_IA: '3' } })
  await told('Tem em algodão?')
  await ana.writes('Faz desconto se eu levar três?')
  await passes('5s')
  await owner.to(ana).writes('Três por R$ 500, que tal?')
  await passes('5s')
  await ana.writes('480?')
  await passes('5s')
  await owner.to(ana).writes('Fechado')
  await passes('4h')
  expect(await told('Quanto ficou mesmo?')).toMatch(
    /levar três\?.*Três por R\$ 500.*480\?.*Fechado.*quanto ficou mesmo\?/,
  )
})

test('who switches the assistant off before it has answered is not asked later what he wanted', async () => {
  const { ana, passes, told } = await shopAndAna()
  await ana.writes('Quero dois bolos')
  await passes('3s')
  await ana.writes('desativar ia')
  await passes('1m')
  await ana.writes('ativar ia')
  await passes('1m')
  expect(await told('Ficou pronto?')).toMatch(/dois bolos.*ficou pronto\?/)
})
