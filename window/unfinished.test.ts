import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openWindow } from './testing.ts'

/** Whether the browser asks before the window closes. */
const asksToStay = (page: Page): Promise<boolean> =>
  page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))

test('what the owner has begun to write stays with its account, and nothing takes its place unasked', async () => {
  const { page } = await openWindow({ paired: false })
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()
  const open = async (name: string) => {
    await press('Menu')
    await page.getByRole('navigation').getByRole('button', { name }).click()
  }
  const step = page.getByLabel('Prévia da Mensagem/Prompt')
  const campaign = page.getByLabel('Mensagem:', { exact: true })
  await open('Lista VIP')
  await page.getByLabel('Digite um número para responder').fill('11 98888-7777')
  await open('Follow Up')
  await step.fill('Ainda quer o bolo?')
  await open('Disparo Inteligente')
  await campaign.fill('Bolo por R$ 10!')
  await open('Início')
  await press(/^Conta Selecionada/)
  await page.getByLabel('Adicionar Nova Conta do WhatsApp:').fill('Filial')
  await page.keyboard.press('Enter')
  await open('Disparo Inteligente')
  await expect.poll(() => campaign.inputValue()).toBe('')

  await open('Início')
  await press(/^Conta Selecionada/)
  await press(/^Padrão/)
  await page.getByLabel('Mensagem que irá ativar a IA na conversa.').fill('Volte')
  await press('SALVAR CONFIGURAÇÕES')
  await page
    .getByText('Ainda falta concluir o que você escreveu em: Lista VIP, Follow Up, Disparo Inteligente.')
    .waitFor()
  await open('Disparo Inteligente')
  expect(await campaign.inputValue()).toBe('Bolo por R$ 10!')
  await open('Follow Up')
  await press('Editar 1')
  await press('Continuar editando')
  expect(await step.inputValue()).toBe('Ainda quer o bolo?')
  expect(await asksToStay(page)).toBe(true)
  await press('Editar 1')
  await press('Descartar')
  await expect.poll(() => step.inputValue()).not.toBe('Ainda quer o bolo?')
})

test('a window is not closed over instructions that are being written', async () => {
  const { page } = await openWindow({ paired: false })
  await page.getByRole('button', { name: 'Configurações de IA' }).click()
  await page.getByLabel('Instruções do Assistente').fill('Seja gentil.')
  expect(await asksToStay(page)).toBe(true)
})
