import { cpSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { channels } from '../../shared/channels.ts'
import type { World } from '../../simulator/index.ts'
import { createWorld } from '../../simulator/testing.ts'

const folderOf = ({ home }: World, instanceId: string) => join(home, `pexa-gpt-auth-${instanceId}`)

/** A second account, connected, with a campaign of its own and one that came with a copy. */
async function openShop(world: World) {
  await world.saveSettings({ GROK_PROMPT: 'Você atende na loja.' }, 'loja')
  const records = [
    { id: 1, instanceId: 'loja' },
    { id: 2, instanceId: 'matriz' },
  ]
  writeFileSync(join(folderOf(world, 'loja'), 'campanhas.json'), JSON.stringify(records))
  await world.pair(world.phone('5511966665555'), 'loja')
}

const statusOf = ({ network }: World, instanceId: string) => network.instances.get(instanceId)?.status

async function rename({ window }: World, oldInstanceName: string, newInstanceName: string) {
  window.send(channels.RENAME_INSTANCE, { oldInstanceName, newInstanceName })
  const [reply] = await window.hears(channels.RENAME_INSTANCE_REPLY)
  return reply
}

async function remove({ window }: World, instanceId: string) {
  window.send(channels.DELETE_INSTANCE, instanceId)
  const [reply] = await window.hears(channels.DELETE_INSTANCE_REPLY)
  return reply
}

async function copy({ window }: World, instanceId: string) {
  window.send(channels.COPY_SETTINGS, instanceId)
  return window.hears(channels.COPY_SETTINGS_REPLY)
}

test('a renamed account keeps its settings, its campaigns and its line to the phone', async () => {
  const world = await createWorld({ paired: false })
  await openShop(world)
  const names = { oldInstanceName: 'loja', newInstanceName: 'Loja São João' }
  expect(await rename(world, 'loja', 'Loja São João')).toEqual({ success: true, ...names })
  await world.passes('1m')
  expect(statusOf(world, 'loja')).toBe('close')
  expect(existsSync(folderOf(world, 'loja'))).toBe(false)

  expect(await copy(world, 'Loja São João')).toMatchObject([{ GROK_PROMPT: 'Você atende na loja.' }, 'Loja São João'])
  const campaigns = JSON.parse(readFileSync(join(folderOf(world, 'Loja São João'), 'campanhas.json'), 'utf8'))
  expect(campaigns.map((campaign: { instanceId: string }) => campaign.instanceId)).toEqual(['Loja São João', 'matriz'])
  expect(statusOf(world, 'Loja São João')).toBe('open')
})

test('what customers have asked is answered after the rename, and once', async () => {
  const world = await createWorld({
    settings: { OPENAI_KEY: 'key' },
    answers: [{ contains: 'aberto', answer: 'Sim!', delay: 20_000 }, { answer: 'Dez reais.' }],
  })
  const [ana, bia] = [world.phone('5511988887777', 'Ana'), world.phone('5511977776666', 'Bia')]
  await ana.writes('Está aberto?')
  await world.passes('16s')
  expect(world.models.requests).toHaveLength(1)
  await ana.writes('Ainda aberto?')
  await bia.writes('Quanto custa?')
  await world.passes('2s')
  const renaming = rename(world, 'default', 'loja')
  await world.passes('5s')
  expect(await renaming).toMatchObject({ success: true })
  await world.passes('1m')
  expect([ana.received, bia.received]).toEqual([['Sim!'], ['Dez reais.']])
  expect(JSON.stringify(world.models.requests.map(({ body }) => body))).toContain('está aberto?\\nainda aberto?')
})

test('a rename loses neither a first message that is being held nor an answer that waits for the line', async () => {
  const world = await createWorld({
    settings: { OPENAI_KEY: 'key', TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: '60' },
    answers: [{ contains: 'aberto', answer: 'Sim!', delay: 5000 }, { answer: 'Dez reais.' }],
  })
  const [ana, bia] = [world.phone('5511988887777', 'Ana'), world.phone('5511977776666', 'Bia')]
  await ana.writes('Está aberto?')
  await world.passes('71s')
  await bia.writes('Quanto custa?')
  await world.network.instances.get('default')!.goesDead()
  const renaming = rename(world, 'default', 'loja')
  await world.passes('20s')
  expect(await renaming).toMatchObject({ success: true })
  await world.passes('1m')
  expect([ana.received, bia.received]).toEqual([['Sim!'], ['Dez reais.']])
})

test('what a customer asks before the renamed account has its line again is answered too', async () => {
  const world = await createWorld({ settings: { OPENAI_KEY: 'key' }, answers: ['Dez reais.'] })
  const ana = world.phone('5511988887777', 'Ana')
  await world.network.goesDown()
  const renaming = rename(world, 'default', 'loja')
  await world.passes('10s')
  expect(await renaming).toMatchObject({ success: true })
  await ana.writes('Quanto custa?')
  await world.passes('10s')
  world.network.comesBack()
  await world.passes('5m')
  expect(ana.received).toEqual(['Dez reais.'])
})

test.each([
  ['the name of another account', 'loja', 'nova', /^Já existe/],
  ['its own name', 'loja', 'loja', /^Já existe/],
  ['a name that leads elsewhere', 'loja', '../nova', /nova/],
  ['a name, but it does not exist', 'falta', 'outra', /ENOENT/],
])('an account that is to get %s stays as it is', async (_, oldName, newName, error) => {
  const world = await createWorld({ paired: false })
  for (const name of ['loja', 'nova']) mkdirSync(folderOf(world, name))
  const before = readdirSync(world.home)
  expect(await rename(world, oldName, newName)).toEqual({ success: false, error: expect.stringMatching(error) })
  expect(readdirSync(world.home)).toEqual(before)
})

test('an account that cannot be renamed stays connected', async () => {
  const world = await createWorld()
  expect(await rename(world, 'default', 'x'.repeat(300))).toMatchObject({ success: false })
  await world.passes('5s')
  expect(statusOf(world, 'default')).toBe('open')
})

test('an account that is used on another computer is not connected by a new name', async () => {
  const world = await createWorld()
  await world.network.instances.get('default')!.closes(440)
  expect(await rename(world, 'default', 'loja')).toMatchObject({ success: true })
  await world.passes('1m')
  expect(statusOf(world, 'loja')).toBeUndefined()
})

test('a deleted account is gone for good: in the window, on the disk and on its phone', async () => {
  const world = await createWorld({ paired: false })
  await openShop(world)
  const copyOfFolder = join(world.home, 'cópia')
  cpSync(folderOf(world, 'loja'), copyOfFolder, { recursive: true })
  for (let key = 0; key < 500; key++) writeFileSync(join(folderOf(world, 'loja'), `pre-key-${key}.json`), '{}')
  const removal = remove(world, 'loja')
  while (existsSync(folderOf(world, 'loja'))) await setImmediate()
  // Its owner clicks on it while its files are being deleted.
  world.window.send(channels.SET_INSTANCE_ID, 'loja')
  expect(await removal).toEqual({ success: true, instanceId: 'loja' })
  await world.passes('1m')
  expect(existsSync(folderOf(world, 'loja'))).toBe(false)
  expect(await copy(world, 'loja')).toEqual([null, 'loja'])
  expect(await remove(world, 'loja')).toMatchObject({ success: false, error: 'A instância não existe.' })
  expect(await remove(world, '../loja')).toMatchObject({ success: false, error: 'A instância não existe.' })

  renameSync(copyOfFolder, folderOf(world, 'loja'))
  world.window.send(channels.START_WHATS, 'loja')
  await world.window.hears(channels.START_WHATS)
})

test('settings are copied also from an account that nobody has opened since the start', async () => {
  const world = await createWorld({ paired: false })
  await world.saveSettings({ LANG: 'es' }, 'loja')
  await world.restarts()
  expect(await copy(world, 'loja')).toMatchObject([{ LANG: 'es' }, 'loja'])
  expect(await copy(world, 'falta')).toEqual([null, 'falta'])
  expect(existsSync(folderOf(world, 'falta'))).toBe(false)
})

test('after a reset the chats of that account begin anew, and no others', async () => {
  const world = await createWorld({ paired: false, settings: { AI_SELECTED: 'GPT', OPENAI_KEY: 'key' } })
  await world.saveSettings({ AI_SELECTED: 'GPT', OPENAI_KEY: 'key' }, 'loja')
  const { getHandler } = await import('../bot/llm/index.ts')
  const write = async (instanceId: string) => {
    await getHandler('GPT')({ currentMessage: 'oi', chatId: '5511988887777@s.whatsapp.net', instanceId })
    return 'previous_response_id' in (world.models.requests.at(-1)!.body as object)
  }
  expect([await write('default'), await write('loja'), await write('default')]).toEqual([false, false, true])
  expect(await world.window.call(channels.RESET_CHATS, 'default')).toBe(true)
  expect([await write('default'), await write('loja')]).toEqual([false, true])
  await expect(world.window.call(channels.RESET_CHATS, 'falta')).rejects.toThrow('falta')
})

test.each([
  ['removed', (world: World) => remove(world, 'loja')],
  ['renamed', (world: World) => rename(world, 'loja', 'filial')],
])('an account that takes the name of a %s one knows nothing of its customers', async (_, frees) => {
  const world = await createWorld({ paired: false })
  await openShop(world)
  const ana = { instanceId: 'loja', chatId: 'ana' }
  const { customerWrote, silentSince } = await import('../bot/chat/index.ts')
  customerWrote(ana, Date.now())
  const { endSession } = await import('../whatsapp/sessions/index.ts')
  await endSession('loja')
  expect(silentSince(ana)).toBeGreaterThan(0)
  await frees(world)
  await world.saveSettings({}, 'loja')
  expect(silentSince(ana)).toBe(0)
})
