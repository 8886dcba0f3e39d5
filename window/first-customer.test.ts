import { expect, test } from 'vitest'
import { openWindow } from './testing.ts'

test('from the first start the owner finds his way to the first answered customer', async () => {
  const { world, page } = await openWindow({ paired: false, answers: ['Bom dia, Ana! Abrimos às 7h.'] })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()

  await press('Conectar WhatsApp')
  const hint = page.getByRole('dialog', { name: 'Aviso de Configuração Necessária' })
  await hint.getByText('Para conectar o WhatsApp você precisa configurar ao menos uma IA').waitFor()
  await hint.getByRole('button', { name: 'Configurações de IA' }).click()

  const settings = page.getByRole('dialog', { name: 'Configurações do GPT' })
  const key = settings.getByLabel('OpenAI Key')
  await key.fill('key-of-the-shop')
  for (const keystroke of ['Tab', 'Space']) await page.keyboard.press(keystroke)
  expect(await key.getAttribute('type')).toBe('text')
  await settings.getByLabel('Instruções do Assistente').fill('Você atende na padaria. Abrimos às 7h.')
  await settings.getByRole('button', { name: 'Salvar' }).click()
  await press('SALVAR CONFIGURAÇÕES')
  await page.getByText('Configurações salvas com sucesso!').waitFor()

  await press('Conectar WhatsApp')
  await page.getByAltText('QR Code').waitFor()
  await world.owner.scans(world.network.instances.get('default')!.qr!)
  await world.passes('5s')
  await page.getByRole('heading', { name: 'Conectado ao WhatsApp' }).waitFor()

  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('Bom dia! A que horas vocês abrem?')
  await world.passes('1m')
  expect(ana.received.join(' ')).toBe('Bom dia, Ana! Abrimos às 7h.')
  expect(JSON.stringify(world.models.requests.at(-1)!.body)).toContain('Você atende na padaria.')
})
