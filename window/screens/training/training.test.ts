import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { openWindow } from '../../testing.ts'

test('what a file says is read, edited and learned, and nothing counts that could not be read', async () => {
  const { world, page } = await openWindow({
    settings: { OPENAI_KEY: 'key', OPENAI_ASSISTANT_INSTRUCTIONS: 'Seja gentil.' },
    answers: [{ kind: 'training', answer: 'Bolo: R$ 10' }],
  })
  writeFileSync(join(world.home, 'precos.txt'), 'bolo 10')
  writeFileSync(join(world.home, 'meio.pdf'), '%PDF-1.4')
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Treinamento IA' }).click()
  const content = page.getByLabel('Conteúdo do Arquivo')
  const train = page.getByRole('button', { name: 'Treinar IA' })
  const pick = async (name: string) => {
    await page.getByRole('button', { name: 'Selecionar Arquivo para Treinamento' }).click()
    await page.getByRole('button', { name }).dblclick()
  }

  await pick('meio.pdf')
  await page.getByText('Erro ao ler o arquivo.').waitFor()
  expect(await content.inputValue()).toBe('')
  expect(await train.isDisabled()).toBe(true)

  await pick('precos.txt')
  await expect.poll(() => content.inputValue()).toBe('Bolo: R$ 10')
  await content.fill('Bolo: R$ 12')
  await page.getByRole('combobox', { name: 'Modelo de IA para Treinamento' }).click()
  await page.getByRole('option', { name: 'GEMINI' }).click()
  const warning = page.getByText('Quem responde aos seus clientes é GPT')
  await warning.waitFor()
  await train.click()
  await page.getByText('Salve as configurações').waitFor()
  await page.getByRole('combobox', { name: 'Modelo de IA para Treinamento' }).click()
  await page.getByRole('option', { name: 'GPT' }).click()
  await warning.waitFor({ state: 'detached' })
  await train.click()
  await page.getByText('Treinamento feito com sucesso!').waitFor()
  const { settings } = await import('../../../main/state.ts')
  await expect.poll(() => content.inputValue()).toBe('')
  expect(settings.get('default')!.OPENAI_ASSISTANT_INSTRUCTIONS).toMatch(/Seja gentil\..*Bolo: R\$ 12/s)
})
