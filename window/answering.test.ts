import { expect, test } from 'vitest'
import { openWindow } from './testing.ts'

test('the assistant begins anew with the instructions that the owner has just written', async () => {
  const { page } = await openWindow({ paired: false, settings: { OPENAI_KEY: 'key' } })
  const { settings } = await import('../main/state.ts')
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  await press('Escrever instruções')
  await page.locator('textarea:focus').waitFor()
  await page.keyboard.type('Venda pão.')
  await press('Salvar')
  await press('Reset IA')
  await press('Salvar e reiniciar')
  await page.getByText('As conversas foram reiniciadas.').waitFor()
  expect(settings.get('default')?.OPENAI_ASSISTANT_INSTRUCTIONS).toBe('Venda pão.')
})
