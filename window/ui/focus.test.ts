import { expect, test } from 'vitest'
import { openWindow } from '../testing.ts'

test('who removes entries with the keyboard goes on with the next one, and in the end with a new one', async () => {
  const NUMEROS_NOTIFICACAO = ['5511988887777', '5511977776666', '5511966665555']
  const { page } = await openWindow({ paired: false, settings: { NUMEROS_NOTIFICACAO } })
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Notificação Inteligente' }).click()
  const focused = () => page.evaluate(() => document.activeElement?.getAttribute('aria-label'))
  await page.getByRole('button', { name: 'Excluir 5511977776666' }).press('Enter')
  await expect.poll(focused).toBe('Excluir 5511966665555')
  await page.keyboard.press('Enter')
  await expect.poll(focused).toBe('Excluir 5511988887777')
  await page.keyboard.press('Enter')
  await expect.poll(focused).toBe('Digite os números de telefone')
})
