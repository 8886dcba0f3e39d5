import { expect, test } from 'vitest'
import { openWindow } from '../../testing.ts'

test('the owner says who hears of what, and the staff does when a customer wants it', async () => {
  const { world, page } = await openWindow({
    settings: { OPENAI_KEY: 'key', NUMEROS_NOTIFICACAO: ['+55 11 97777-6666'] },
  })
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Notificação Inteligente' }).click()
  const screen = page.getByRole('region', { name: 'Notificação Inteligente' })
  const newNumber = screen.getByLabel('Digite os números de telefone').first()
  const add = async (number: string) => {
    await newNumber.fill(number)
    await newNumber.press('Enter')
  }
  await add('97777-6666')
  await page.getByText('Não é um telefone com DDD: 97777-6666').waitFor()
  await add('(11) 97777-6666')
  await page.getByText('Este número já está na lista!').waitFor()
  await add('+34 600 111 222, (11) 3333-4444')
  await screen.getByRole('button', { name: 'Excluir 551133334444' }).click()
  await screen.getByRole('button', { name: 'Excluir 34600111222' }).click()
  await add('+51 987 654 321')
  await screen.getByRole('button', { name: 'Editar 51987654321' }).click()
  await screen.getByRole('button', { name: 'Salvar' }).click()
  await screen.getByRole('button', { name: 'Excluir 51987654321' }).click()
  await add('(11) 97777-5555')
  await screen.getByRole('button', { name: 'Editar 5511977775555' }).click()
  await screen.getByLabel('Digite os números de telefone').last().fill('11 97777-4444')
  await screen.getByRole('button', { name: 'Salvar' }).click()
  await screen.getByRole('button', { name: 'Excluir +55 11 97777-6666' }).click()

  await screen.getByRole('switch', { name: 'Ativar Notificação Inteligente' }).press('Space')
  await screen.getByLabel('Intenção 2', { exact: true }).fill('Orçamento ')
  await screen.getByText('Nenhuma intenção está ativada ainda.').waitFor()
  await screen.getByRole('switch', { name: 'Ativar Intenção 2' }).press('Space')
  await screen.getByLabel('Mensagem de Notificação').fill('Já chamei alguém da loja.')
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()

  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('orçamento')
  await world.passes('30s')
  expect(ana.received).toEqual(['Já chamei alguém da loja.'])
  expect(world.phone('5511977774444').received).toEqual([expect.stringContaining('5511988887777')])
})

test('the owner who books at Quendra learns which switches tell his staff of it', async () => {
  const { page } = await openWindow({ settings: { TIPO_CALENDARIO: 'tavrel' } })
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Notificação Inteligente' }).click()
  const screen = page.getByRole('region', { name: 'Notificação Inteligente' })
  await screen.getByText('Vale também para os agendamentos no Quendra.').waitFor()
  await screen.getByRole('switch', { name: 'Agendamento Google Calendar' }).press('Space')
  await screen.getByText('Para avisar também dos novos agendamentos').waitFor()
  await screen.getByRole('switch', { name: 'Ativar Notificação Inteligente' }).press('Space')
  await screen.getByText('Vale também para os agendamentos no Quendra.').waitFor()
})
