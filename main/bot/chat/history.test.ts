import { expect, test } from 'vitest'
import { channels } from '../../../shared/channels.ts'
import type { AiEngine } from '../../../shared/settings.ts'
import { voiceNote } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'
import { shopWith } from '../campaigns/testing.ts'

test.each<{ AI_SELECTED: AiEngine; repeats: number }>([
  { AI_SELECTED: 'GPT', repeats: 0 },
  { AI_SELECTED: 'GEMINI', repeats: 1 },
  { AI_SELECTED: 'GROK', repeats: 1 },
])('$AI_SELECTED knows what the shop has written of its own accord, and reads it once', async engine => {
  const { AI_SELECTED, repeats } = engine
  const keys = { AI_SELECTED, GEMINI_KEY: 'key', GROK_API_KEY: 'key' }
  const settings = { ...keys, OPT_OUT_FOLLOWUP: 'habilitada', PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP: 'SAIR' } as const
  const world = await shopWith(1, { settings, answers: ['Separado!'] })
  const [ana] = world.customers
  /** How often the model reads each of these texts when the customer writes. */
  async function told(question: string, ...texts: string[]): Promise<number[]> {
    await ana!.writes(question)
    await world.passes('30s')
    const request = JSON.stringify(world.models.requests.at(-1)!.body)
    expect(request).toContain(question.toLowerCase())
    return texts.map(text => request.split(text).length - 1)
  }
  await world.add()
  await world.passes('1m')
  await world.owner.to(ana!).writes('Também temos de milho.')
  await world.passes('1m')
  const said = ['Bolo por R$ 10!', 'Também temos de milho.']
  expect(await told('Quero!', ...said, 'SAIR', 'Separado!')).toEqual([1, 1, 1, 0])
  expect(await told('E um pão?', ...said, 'Separado!')).toEqual([repeats, repeats, repeats])

  const reminder = { instanceId: 'default', chatId: `${ana!.number}@s.whatsapp.net`, messageToSend: 'Venha buscar!' }
  const sending = world.window.call('send-message', reminder)
  await world.passes('10s')
  await sending
  await world.window.call(channels.RESET_CHATS, 'default')
  expect(await told('Oi', ...said, 'Venha buscar!')).toEqual([0, 0, 0])
})

test('the assistant goes on knowing what a customer has agreed on with a person, in the order in which it was said', async () => {
  const world = await createWorld({ settings: { OPENAI_KEY: 'key', HORAS_PARA_REATIVAR_IA: '3' } })
  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('Tem em algodão?')
  await world.passes('30s')
  await ana.writes('Faz desconto se eu levar três?')
  await world.owner.to(ana).writes('Três por R$ 500, que tal?')
  await ana.writes('480?')
  await world.owner.to(ana).writes('Fechado')
  await world.owner.to(ana).sends({ audio: voiceNote('Entrego amanhã'), ptt: true })
  await world.passes('1m')
  await ana.writes('Rua das Flores 20')
  await world.owner.to(ana).writes('Anotado')
  await world.passes('4h')
  await ana.writes('Quanto ficou mesmo?')
  await world.passes('30s')
  expect(JSON.stringify(world.models.requests.map(({ body }) => body))).toMatch(
    /levar três\?.*Três por R\$ 500.*480\?.*Fechado.*áudio.*Rua das Flores 20.*quanto ficou mesmo\?/,
  )
})

test('who switches the assistant off before it has answered is not asked later what he wanted', async () => {
  const world = await createWorld({ settings: { OPENAI_KEY: 'key' } })
  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('Quero dois bolos')
  await world.passes('3s')
  await ana.writes('desativar ia')
  await world.passes('1m')
  await ana.writes('ativar ia')
  await world.passes('1m')
  await ana.writes('Ficou pronto?')
  await world.passes('30s')
  expect(JSON.stringify(world.models.requests.at(-1)!.body)).toMatch(/dois bolos.*ficou pronto\?/)
})

test('a dozen offers leave room for what a customer wants', async () => {
  const world = await createWorld({ settings: { OPENAI_KEY: 'key', AUTO_CONNECT_WHATSAPP: true }, answers: ['Claro!'] })
  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('Procuro um vestido azul')
  await world.passes('30s')
  const { chat } = await import('../sending/index.ts')
  for (let offers = 1; offers <= 12; offers++) {
    const offer = chat('default', `${ana.number}@s.whatsapp.net`).say(`Oferta ${offers}!`)
    await world.passes('1h')
    await offer
  }
  await world.restarts()
  await ana.writes('Lembra o que eu quero?')
  await world.passes('30s')
  expect(JSON.stringify(world.models.requests.at(-1)!.body)).toMatch(/vestido azul.*Oferta 12.*lembra/)
})

test.each<{ AI_SELECTED: AiEngine; isOff: boolean }>([
  { AI_SELECTED: 'GPT', isOff: true },
  { AI_SELECTED: 'GEMINI', isOff: false },
])('a night costs the assistant no conversation: %o', async ({ AI_SELECTED, isOff }) => {
  const world = await createWorld({
    settings: { AI_SELECTED, OPENAI_KEY: 'key', GEMINI_KEY: 'key', AUTO_CONNECT_WHATSAPP: true },
    answers: ['Separado! Custa R$ 90. Quer mais alguma coisa?'],
  })
  const ana = world.phone('5511988887777', 'Ana')
  for (const words of ['Quero o vestido azul', 'Tem cinto?', 'Tem bolsa?', 'Entrega amanhã?', 'Aceita pix?']) {
    await ana.writes(words)
    await world.passes('30s')
  }
  if (isOff) await world.restarts(() => world.passes('12h'))
  else await world.passes('12h')
  await world.passes('1m')
  const told = async (question: string) => {
    await ana.writes(question)
    await world.passes('30s')
    return JSON.stringify(world.models.requests.at(-1)!.body)
  }
  expect(await told('Ficou qual mesmo?')).toMatch(/quero o vestido azul.*Separado!.*ficou qual mesmo\?/i)
  const again = (await told('Obrigada, até mais')).split('vestido azul').length - 1
  expect(again).toBe(AI_SELECTED === 'GEMINI' ? 1 : 0)
})

test('what a customer writes into a long answer stays apart from it', async () => {
  const price = 'O bolo pequeno custa R$ 40 e serve dez pessoas.'
  const settings = { OPENAI_KEY: 'key' }
  const world = await createWorld({ settings, answers: [Array(12).fill(price).join(' '), 'Combinado!'] })
  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('Quanto custa?')
  await world.passes('20s')
  await ana.writes('Quero dois')
  await world.passes('1m')
  const { latestWords } = await import('./index.ts')
  const said = latestWords({ instanceId: 'default', chatId: '5511988887777@s.whatsapp.net' })
  expect(said.filter(({ by }) => by === 'customer').map(({ words }) => words)).toEqual(['Quanto custa?', 'Quero dois'])
})
