import { mkdirSync, readdirSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { defaultSettings } from '../../shared/defaults.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { createWorld } from '../../simulator/testing.ts'

/** The window and a home folder, with what the main process itself does to settings. */
async function openWindow() {
  const { window, home, passes } = await createWorld({ paired: false })
  const { changeSettings } = await import('../settings/index.ts')
  return {
    window,
    home,
    passes,
    storedSettings: () => JSON.parse(readFileSync(join(home, 'pexa-gpt-auth-loja', 'settings.json'), 'utf8')),
    change: (changes: Partial<InstanceSettings>) => changeSettings('loja', () => changes),
    async saves(newSettings: InstanceSettings | null, instanceId = 'loja', base?: InstanceSettings) {
      window.send('save_settings', { newSettings, instanceId, base })
      const [{ success }] = await window.hears('save_settings_reply')
      return success
    },
  }
}

test('an instance comes into being when the window selects it; a name that leads elsewhere does nothing', async () => {
  const { window, home, storedSettings, saves } = await openWindow()
  const before = readdirSync(home)
  window.send('set_instance_id', '../loja')
  expect(await saves(defaultSettings, '../loja')).toBe(false)
  window.send('load_settings', 'loja')
  expect(await window.hears('load_settings_reply')).toEqual([null, 'loja'])
  expect(readdirSync(home)).toEqual(before)

  window.send('set_instance_id', 'loja')
  expect(await window.hears('load_settings_reply')).toEqual([defaultSettings, 'loja'])
  expect((await window.hears('get_instance_list_reply'))[0].sort()).toEqual(['default', 'loja'])
  expect(storedSettings()).toEqual(defaultSettings)
})

test('a settings file that was replaced by hand counts when its account is selected, and one that is gone costs nothing', async () => {
  const { window, home } = await openWindow()
  const path = join(home, 'pexa-gpt-auth-loja', 'settings.json')
  window.send('set_instance_id', 'loja')
  await window.hears('load_settings_reply')
  writeFileSync(path, JSON.stringify({ ...defaultSettings, LANG: 'es' }))
  for (const change of [() => {}, () => rmSync(path)]) {
    change()
    window.send('set_instance_id', 'loja')
    expect(await window.hears('load_settings_reply')).toEqual([{ ...defaultSettings, LANG: 'es' }, 'loja'])
  }
})

test('a save undoes nothing that happened since the window loaded, and every page shows what comes of it', async () => {
  const { window, storedSettings, change, saves } = await openWindow()
  window.send('set_instance_id', 'loja')
  const [base] = await window.hears('load_settings_reply')

  change({ BLACKLIST_DISPARO_INTELIGENTE: ['1'], GROK_PROMPT: 'aprendido' })
  const edited = { ...base!, PALAVRA_CHAVE: 'hora', BLACKLIST_DISPARO_INTELIGENTE: ['2'] }
  expect(await saves(edited, 'loja', base!)).toBe(true)
  const merged = { PALAVRA_CHAVE: 'hora', GROK_PROMPT: 'aprendido', BLACKLIST_DISPARO_INTELIGENTE: ['2', '1'] }
  expect(storedSettings()).toEqual({ ...defaultSettings, ...merged })
  const [shown] = await window.hears('load_settings_reply', record => record?.PALAVRA_CHAVE === 'hora')
  expect(shown).toEqual(storedSettings())
})

test('a save that does not say what it started from counts as it is', async () => {
  const { storedSettings, change, saves, window } = await openWindow()
  window.send('set_instance_id', 'loja')
  await window.hears('load_settings_reply')
  change({ GROK_PROMPT: 'aprendido' })
  expect(await saves({ ...defaultSettings, LANG: 'en' })).toBe(true)
  expect(storedSettings()).toMatchObject({ LANG: 'en', GROK_PROMPT: '' })
})

test('a save that cannot be written says so, counts, and is written later; one without settings changes nothing', async () => {
  const { window, home, passes, saves, storedSettings } = await openWindow()
  window.send('set_instance_id', 'loja')
  await window.hears('load_settings_reply')
  const obstacle = join(home, 'pexa-gpt-auth-loja', '.draft')
  mkdirSync(obstacle)
  expect(await saves({ ...defaultSettings, LANG: 'es' })).toBe(false)
  expect(await saves(null)).toBe(false)
  window.send('set_instance_id', 'loja')
  expect(await window.hears('load_settings_reply')).toEqual([{ ...defaultSettings, LANG: 'es' }, 'loja'])
  rmdirSync(obstacle)
  await passes('10s')
  expect(storedSettings()).toEqual({ ...defaultSettings, LANG: 'es' })
})

test('an instance whose folder cannot be made is answered all the same', async () => {
  const { window, home } = await openWindow()
  writeFileSync(join(home, 'pexa-gpt-auth-notas.txt'), '')
  window.send('set_instance_id', 'notas.txt')
  await window.hears('load_settings_reply')
  await window.hears('get_instance_list_reply')
})
