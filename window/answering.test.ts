import { expect, test } from 'vitest'
import { openWindow } from './testing.ts'

test('an owner whose customers get no answer sees it, and is led to what is missing', async () => {
  const { page } = await openWindow({ settings: { OPENAI_KEY: 'sk-wrong', OPENAI_ASSISTANT_INSTRUCTIONS: 'Oi' } })
  const sees = (text: string) => page.getByText(text).first().waitFor()
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  await page.getByRole('heading', { name: 'Conectado ao WhatsApp' }).waitFor()
  await sees('Seus clientes estão sem resposta.')
  await press('Conferir a chave')
  await sees('O serviço não aceita esta chave.')
  await page.keyboard.press('ControlOrMeta+A')
  await page.keyboard.type('key-of-today')
  await press('Salvar')
  await sees('O que você mudou na IA só vale depois de salvar.')
  await press('Salvar agora')
  await sees('A IA está respondendo aos seus clientes.')
})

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
