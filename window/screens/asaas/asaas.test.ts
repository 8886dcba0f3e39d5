import { expect, test } from 'vitest'
import { openWindow } from '../../testing.ts'

test('the owner sets up the billing service, and a customer finds the invoices with the words chosen here', async () => {
  const { world, page } = await openWindow({ settings: { OPENAI_KEY: 'key', ASAAS: true } })
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'ASAAS' }).click()
  const screen = page.getByRole('region', { name: 'ASAAS' })
  const key = screen.getByLabel('Chave de API do Asaas')
  expect(await key.getAttribute('type')).toBe('password')
  await key.fill('key')
  await screen.getByLabel('Intenção Principal').fill('Meus boletos')
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()

  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('meus boletos')
  await world.passes('20s')
  await ana.writes('123.456.789-09')
  await world.passes('2m')
  expect(ana.received.join()).toContain('PIX copia e cola')
})
