import { expect, test, vi } from 'vitest'
import type { WorldOptions } from '../../../simulator/index.ts'
import { until } from '../../../simulator/testing.ts'
import { openWindow } from '../../testing.ts'

async function openScreen(options?: WorldOptions) {
  const { world, page } = await openWindow({ paired: false, ...options })
  const { settings } = await import('../../../main/state.ts')
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Agendamento' }).click()
  const screen = page.getByRole('region', { name: 'Agendamento' })
  const press = (name: string) => screen.getByRole('button', { name }).click()
  return {
    world,
    page,
    screen,
    press,
    async saved() {
      await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
      await page.getByText('Configurações salvas com sucesso!').waitFor()
      return settings.get('default')!
    },
  }
}

test('the shop opens on the days and at the hours that its owner names', async () => {
  const { page, screen, saved } = await openScreen()
  await screen.getByRole('switch', { name: 'Ativar Agendamento' }).press('Space')
  await screen.getByLabel('Palavra-chave').fill(' ')
  await screen.getByRole('switch', { name: 'Usar IA' }).press('Space')
  await screen.getByText('Sem a IA e sem palavra-chave, ninguém consegue agendar.').waitFor()
  await screen.getByText('Nenhum dia está aberto').waitFor()
  for (const day of ['Segunda', 'Terça']) {
    await screen.getByRole('checkbox', { name: day }).press('Space')
    await screen.getByText('Falta o horário').waitFor()
    await screen.getByLabel(`${day}, Horário Ativo: início`).focus()
    for (const hour of ['9', '18h30', '12', '13']) {
      await page.keyboard.type(hour)
      await page.keyboard.press('Tab')
    }
    await screen.getByText('Falta o horário').waitFor({ state: 'hidden' })
  }
  await screen.getByLabel('Duração do agendamento').fill('45')

  const { DIAS_ATIVOS, HORARIOS, HORARIOS_PAUSA, DURACAO_AGENDAMENTO } = await saved()
  expect(DIAS_ATIVOS).toMatchObject({ segunda: true, terca: true, quarta: false })
  expect(HORARIOS).toMatchObject({ terca: { inicio: '09:00', fim: '18:30' }, quarta: { inicio: '', fim: '' } })
  expect(HORARIOS_PAUSA.terca).toEqual({ inicio: '12:00', fim: '13:00' })
  expect(DURACAO_AGENDAMENTO).toBe('00:45')
})

test('a Google account that has lost its access is linked again in the browser, and the owner’s edits stay', async () => {
  const email = 'ana@example.com'
  const CONTAS_GOOGLE = [{ email, acessToken: 'token', refreshToken: 'ended' }]
  const { world, screen, press, saved } = await openScreen({
    settings: { AGENDAMENTO_FLAG: true, CONTAS_GOOGLE, CONTA_GOOGLE_SELECIONADA: email },
  })
  const fault = screen.getByText('O Google não deixa mais')
  await fault.waitFor()
  await screen.getByLabel('Palavra-chave').fill('agendar')
  const print = vi.mocked(process.stdout.write)
  print.mockClear()
  await press('Editar Contas')
  const address = await until(() => /http\S+/.exec(String(print.mock.lastCall))?.[0] ?? '')
  const { headers } = await fetch(`${address}?google`, { redirect: 'manual' })
  await world.consents(headers.get('location')!, { email })
  await fault.waitFor({ state: 'hidden' })
  const { CONTAS_GOOGLE: accounts, PALAVRA_CHAVE } = await saved()
  expect([accounts[0]?.refreshToken, PALAVRA_CHAVE]).toEqual([expect.stringContaining('key-ana'), 'agendar'])
})

test('the owner adds and removes accounts of the booking service', async () => {
  const { world, page, screen, press, saved } = await openScreen()
  world.bookings.business.push({ slug: 'filial', uid: 'filial', email: 'filial@example.com', user_id: 2, holidays: [] })
  const accounts = screen.getByRole('combobox', { name: 'Selecione a Conta' })
  const signIn = async (email: string, password: string) => {
    await page.getByLabel('E-mail da sua conta').fill(email)
    await page.keyboard.press('Enter')
    await page.getByLabel(`Senha de ${email}`).fill(password)
    await page.keyboard.press('Enter')
  }
  await screen.getByText('Quendra', { exact: true }).click()
  await press('Adicionar uma nova conta')
  await signIn('loja@example.com', 'errada')
  await page.getByText('Email inválido ou não autorizado.').waitFor()
  await press('Adicionar uma nova conta')
  await signIn('loja@example.com', 'key')
  await accounts.click()
  await page.getByRole('option', { name: 'Adicionar uma nova conta' }).click()
  await signIn('filial@example.com', 'key')
  await until(async () => (await accounts.inputValue()) === 'filial@example.com')
  await press('Excluir Conta')

  const { TIPO_CALENDARIO, CONTAS_TAVREL, CONTA_TAVREL_SELECIONADA } = await saved()
  expect([TIPO_CALENDARIO, CONTA_TAVREL_SELECIONADA]).toEqual(['tavrel', 'loja@example.com'])
  expect(CONTAS_TAVREL).toEqual([{ email: '' }, { email: 'loja@example.com' }])
})
