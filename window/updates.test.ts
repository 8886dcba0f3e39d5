import { expect, test, vi } from 'vitest'
import { openWindow } from './testing.ts'

test('a new version waits until what its owner writes is saved', async () => {
  const { world, page } = await openWindow()
  world.window.close()
  const { mayRestart } = await import('../main/updates/restart.ts')
  const restart = vi.fn(mayRestart)
  const press = (name: string) => page.getByRole('button', { name }).click()
  const campaign = page.getByLabel('Mensagem:', { exact: true })
  await press('Menu')
  await page.getByRole('navigation').getByRole('button', { name: 'Disparo Inteligente' }).click()
  await campaign.fill('Bolo por R$ 10!')
  void restart()
  await page.getByText('Uma nova versão do Pexaro está pronta.').waitFor()
  await page.screenshot({ path: '/tmp/pex-restart-1.png' })

  await page.getByRole('switch', { name: 'Disparo Inteligente' }).click({ force: true })
  await campaign.fill('')
  await world.passes('2s')
  expect(restart).not.toHaveResolved()
  await press('SALVAR CONFIGURAÇÕES')
  await page.getByText('Configurações salvas com sucesso!').waitFor()
  await world.passes('2s')
  expect(restart).toHaveResolved()
})
