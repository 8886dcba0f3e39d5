import { expect, test } from 'vitest'
import { told } from '../../shared/told.ts'
import { openWindow } from '../testing.ts'
import { languages } from './languages.ts'
import { ptBr, type TranslationTable } from './pt-br.ts'

/** Every key with the placeholders of its text. */
const placeholders = (table: TranslationTable) =>
  Object.entries(table).flatMap(([group, texts]) =>
    Object.entries(texts).map(([key, text]) => [`${group}.${key}`, text.trim() && (text.match(/{{\w+}}/g) ?? [])]),
  )

test.each(languages)('$name has every text, with the same placeholders', async ({ load }) => {
  expect(placeholders(await load())).toEqual(placeholders(ptBr))
})

test('the window changes its language at once, and an account keeps the one it was saved with', async () => {
  const { world, page } = await openWindow({ paired: false })
  // The narrowest window that has room for the flags, also beside the name of the account.
  await world.saveSettings({}, 'Filial')
  await page.setViewportSize({ width: 900, height: 900 })
  await page.routeWebSocket(/socket/, window => {
    // A click that comes before the settings must not be lost.
    window.connectToServer().onMessage(message => setTimeout(() => window.send(message), 200))
  })
  await page.reload()
  const shows = (name: string) => page.getByRole('button', { name, exact: true }).waitFor()
  const saveButtons = {
    Portugal: 'GUARDAR CONFIGURAÇÕES',
    English: 'SAVE CONFIGURATIONS',
    Brasil: 'SALVAR CONFIGURAÇÕES',
    Español: 'GUARDAR CONFIGURACIONES',
  }
  for (const [flag, saveButton] of Object.entries(saveButtons)) {
    await page.getByRole('button', { name: flag }).click()
    await shows(saveButton)
  }
  await page.getByRole('button', { name: saveButtons.Español }).click()
  await page.getByText('¡Configuraciones guardadas!').waitFor()
  await page.reload()
  await shows(saveButtons.Español)
  expect(await page.locator('html').getAttribute('lang')).toBe('es')

  await page.getByRole('button', { name: 'English' }).click()
  const { showInputDialog } = await import('../../main/shell/index.ts')
  void showInputDialog({ title: told.enterPassword, label: told.passwordOf.replace('{{email}}', 'ana@example.com') })
  await page.getByRole('dialog', { name: 'Enter the password' }).waitFor()
  await page.getByLabel('Quendra password of ana@example.com').waitFor()
})

test('a day is written and read in the order of the window’s language, whatever the browser speaks', async () => {
  const { page } = await openWindow({ paired: false })
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Disparo Inteligente' }).click()
  const day = page.getByLabel('Data e Hora de Início')
  for (const [typed, shown] of [
    ['5/1/27', '05/01/2027'],
    ['31/02/2027', ''],
    ['15/02', ''],
    ['050127', '05/01/2027'],
  ] as const) {
    await day.fill(typed)
    await day.blur()
    expect(await day.inputValue()).toBe(shown)
  }
  await page.getByRole('button', { name: 'English' }).click()
  const start = page.getByLabel('Start date and time')
  expect(await start.inputValue()).toBe('01/05/2027')
  await start.fill('2/28/2027')
  expect(await page.locator('#disparo-inteligente input[type=date]').inputValue()).toBe('2027-02-28')
})
