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
  const { page } = await openWindow({ paired: false })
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
