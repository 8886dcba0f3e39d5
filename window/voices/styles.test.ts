import { expect, test } from 'vitest'
import { openWindow } from '../testing.ts'
import { voiceInstructions } from './instructions.ts'

test('every style tells the speech service something of its own, within the length that it takes', () => {
  const texts = Object.values(voiceInstructions)
  expect(texts).toHaveLength(38)
  // "Sensual" speaks like "Simpática e atraente", "Enigmática e fria" like "Super-Herói".
  expect(new Set(texts).size).toBe(36)
  expect(texts.filter(text => text.length < 532 || text.length > 1001)).toEqual([])
})

test('an assistant that begins to speak has a style, until the owner chooses another', async () => {
  const { page } = await openWindow({ paired: false })
  const { settings } = await import('../../main/state.ts')
  const savesStyle = async (id: keyof typeof voiceInstructions, name: string) => {
    await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
    const style = { NOME_INSTRUCAO: name, INSTRUCOES_DE_VOZ: voiceInstructions[id] }
    await expect.poll(() => settings.get('default'), { timeout: 60_000 }).toMatchObject(style)
  }
  const instructions = page.waitForResponse(/instructions/)
  await page.getByRole('switch', { name: 'API de Voz' }).press('Space')
  await instructions
  await savesStyle('1', 'Forte, segura e motivadora')

  await page.getByRole('combobox', { name: 'Estilo de Voz' }).click()
  await page.getByRole('option', { name: 'Sensual' }).click()
  await savesStyle('11', 'Sensual')
  expect(await page.getByRole('combobox', { name: 'Estilo de Voz' }).inputValue()).toBe('Sensual')

  await page.getByRole('combobox', { name: 'Estilo de Voz' }).click()
  await page.getByRole('option', { name: 'Vendedora' }).click()
  await page.getByRole('button', { name: 'English' }).click()
  const style = page.getByRole('combobox', { name: 'Voice style' })
  await expect.poll(() => style.inputValue(), { timeout: 60_000 }).toBe('Salesperson')
})
