import { rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { openWindow } from '../../testing.ts'

async function openScreen(settings: Partial<InstanceSettings> = {}) {
  const { world, page } = await openWindow({
    settings: { OPENAI_KEY: 'key', DISPARO_INTELIGENTE_ATIVO: true, ...settings },
  })
  const open = async (name: string) => {
    await page.getByRole('button', { name: 'Menu' }).click()
    await page.getByRole('navigation').getByRole('button', { name }).click()
  }
  await open('Disparo Inteligente')
  const screen = page.getByRole('region', { name: 'Disparo Inteligente' })
  const write = async (message: string, numbers: string[]) => {
    await screen.getByLabel('Mensagem:', { exact: true }).fill(message)
    await screen.getByLabel('Lista de Números').fill(numbers.join('\n'))
    await screen.getByLabel('Data e Hora de Início').fill('05/01/2026')
    await screen.getByLabel('Hora de início', { exact: true }).fill('9h')
  }
  const submit = async (name: string) => {
    await screen.getByRole('button', { name }).click()
    await page.getByRole('button', { name: 'Aceitar e continuar' }).click()
  }
  return { world, page, screen, open, write, submit }
}

test('whoever the owner writes to gets the campaign with its file, and the owner sees how far it is', async () => {
  const { world, page, screen, write, submit } = await openScreen({
    BLACKLIST_DISPARO_INTELIGENTE: ['+55 (11) 97777-6666'],
  })
  const ana = world.phone('5511988887777', 'Ana')
  const bia = world.phone('5521988887777', 'Bia')
  const blocked = world.phone('5511977776666', 'Caio')
  world.phone('5511900000000').hasAccount = false
  const file = join(world.home, 'bolo.pdf')
  writeFileSync(file, '%PDF-1.7')
  const inTown = Buffer.from('Nome;Telefone\nLu;97777-5555')
  await screen.locator('input[type=file]').setInputFiles({ name: 'clientes.csv', mimeType: '', buffer: inTown })
  await page.getByText('Nenhum número válido para importar').waitFor()
  await write('Bolo por R$ 10!', ['(11) 98888-7777', '5521988887777', '11 97777-6666', '5511900000000', 'Lia'])
  await screen.getByText('Não é um telefone com DDD: Lia').waitFor()
  await screen.getByRole('button', { name: 'Selecionar Arquivo' }).click()
  await page.getByRole('button', { name: 'bolo.pdf' }).dblclick()
  await screen.getByRole('button', { name: 'Remover bolo.pdf' }).waitFor()
  rmSync(file)
  await submit('Adicionar Campanha')
  await page.getByText('Erro ao copiar o arquivo.').waitFor()
  writeFileSync(file, '%PDF-1.7')
  await submit('Adicionar Campanha')
  await page.getByText('Validação concluída: 2 números válidos de 3 processados.').waitFor()
  await page.getByText('🚫 1 número(s) bloqueado(s)').waitFor()
  await screen.getByText('EM AGUARDO').waitFor()
  await world.passes('5m')
  for (const phone of [ana, bia]) {
    expect(phone.inbox).toMatchObject([{ text: 'Bolo por R$ 10!' }, { fileName: 'bolo.pdf' }])
  }
  expect(blocked.inbox).toEqual([])
  await screen.getByText('CONCLUÍDO').waitFor()
  await screen.getByText('2 de 2').waitFor()
})

test('a long look-up shows how far it is and can be left alone', async () => {
  const { world, page, screen, open, write, submit } = await openScreen()
  const numbers = Array.from({ length: 120 }, (_, place) => world.phone(String(5511988880000 + place)).number)
  await write('Bolo por R$ 10!', numbers)
  await submit('Adicionar Campanha')
  await screen.getByText('Validados 50/120 números...').waitFor()
  await open('Follow Up')
  await world.passes('1m')
  await page.getByText('Campanha adicionada com sucesso!').waitFor()
  await open('Disparo Inteligente')
  await screen.getByText('de 120').waitFor()
  expect(await screen.getByLabel('Lista de Números').inputValue()).toBe('')
})

test('an edited campaign goes on with what the owner changed, and a deleted one is gone', async () => {
  const { world, page, screen, write, submit } = await openScreen({ DISPARO_INTELIGENTE_ATIVO: false })
  const ana = world.phone('5511988887777', 'Ana')
  await write('Bolo por R$ 10!', [ana.number])
  await submit('Adicionar Campanha')
  await page.getByText('Ela só começa depois que você ativar o Disparo Inteligente').waitFor()
  await screen.getByText('EM AGUARDO').waitFor()
  await screen.getByRole('button', { name: 'Editar Bolo por R$ 10!' }).click()
  expect(await screen.getByLabel('Lista de Números').inputValue()).toBe(`+${ana.number}`)
  await screen.getByLabel('Mensagem:', { exact: true }).fill('Bolo por R$ 9!')
  await submit('Atualizar')
  await page.getByText('Campanha atualizada com sucesso!').waitFor()
  await screen.getByRole('switch', { name: 'Ativar Disparo Inteligente' }).press('Space')
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()
  await world.passes('2m')
  expect(ana.received).toEqual(['Bolo por R$ 9!'])
  await screen.getByRole('button', { name: 'Excluir' }).click()
  await page.getByRole('dialog', { name: 'Excluir' }).getByRole('button', { name: 'Excluir' }).click()
  await screen.getByText('Ainda não há campanhas.').waitFor()
})

test('the owner is asked about the risk once nothing is missing, and keeps what he has written if he declines', async () => {
  const { page, screen, write } = await openScreen()
  await screen.getByRole('button', { name: 'Adicionar Campanha' }).click()
  await page.getByText('Por favor, escreva uma mensagem ou prompt.').waitFor()
  await write('Bolo por R$ 10!', ['5511988887777'])
  await screen.getByRole('button', { name: 'Adicionar Campanha' }).click()
  await page.getByText('O início (05/01/2026 09:00) já passou: a campanha não espera mais.').waitFor()
  await page.getByRole('button', { name: 'Cancelar' }).click()
  expect(await screen.getByLabel('Mensagem:', { exact: true }).inputValue()).toBe('Bolo por R$ 10!')
  expect(await screen.getByText('Ainda não há campanhas.').isVisible()).toBe(true)
})

test('a customer who opts out while the owner types in the blacklist stays on it', async () => {
  const { world, page, screen } = await openScreen({
    OPT_OUT_FOLLOWUP: 'habilitada',
    // As earlier versions have stored a line.
    BLACKLIST_DISPARO_INTELIGENTE: ['5511900000001, 5511900000002'],
  })
  const blacklist = screen.getByLabel('Blacklist Global')
  await blacklist.fill('')
  await blacklist.pressSequentially('551197777')
  await world.phone('5511988887777', 'Ana').writes('Não desejo receber alertas')
  await world.passes('30s')
  await screen.getByText('números bloqueados: 2').waitFor()
  await blacklist.pressSequentially('6666')
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()
  expect(await blacklist.inputValue()).toBe('5511977776666\n5511988887777')
})
