import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { read, utils } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { openWindow } from '../../testing.ts'

/** The funnel of a shop that Ana, Rui and Eva have written to. */
async function openFunnel() {
  const { world, page } = await openWindow({ settings: { OPENAI_KEY: 'key', FOLLOW_UP: 'habilitada' } })
  for (const [number, name] of [
    ['5511988880001', 'Ana'],
    ['5511988880002', 'Rui'],
    ['5511988880003', 'Eva'],
  ] as const) {
    await world.phone(number, name).writes('Oi')
  }
  await world.passes('1m')
  await page.clock.setFixedTime(world.clock.now())
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Follow Up' }).click()
  await page.getByRole('button', { name: 'Gestão - Lista de clientes no funil' }).click()
  const screen = page.getByRole('region', { name: 'Gestão de Clientes no Funil' })
  const customer = (name: string) => screen.getByRole('listitem').filter({ hasText: name })
  return { world, page, screen, customer }
}

test('the owner sees who is in the funnel, says who has bought, and takes the list along in a workbook', async () => {
  const { world, page, screen, customer } = await openFunnel()
  async function changesTo(name: string, status: string) {
    await screen.getByRole('button', { name: `Conversão ${name}` }).click()
    await page.getByRole('combobox', { name: 'Novo Status:' }).click()
    await page.getByRole('option', { name: status }).click()
    await page.getByRole('button', { name: 'Confirmar Alteração' }).click()
    await customer(name).getByText(status).waitFor()
  }
  await changesTo('Ana', 'Comprou')
  await page.getByText('Status do cliente atualizado com sucesso!').waitFor()
  await screen.getByRole('button', { name: 'Sair Rui' }).click()
  await page.getByText('Cliente excluído com sucesso!').waitFor()
  await screen.getByText('(50.00%)').waitFor()
  await changesTo('Eva', 'Opt-out')
  expect(await customer('Eva').getByRole('button').allTextContents()).toEqual(['Conversão'])

  await screen.getByRole('button', { name: 'Exportar Lista em .XLSX' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Salvar' }).click()
  await page.getByText('Arquivo salvo com sucesso em:').waitFor()
  const day = new Date(world.clock.now()).toISOString().slice(0, 10)
  const book = read(readFileSync(join(world.home, `clientes_followup_${day}.xlsx`)))
  expect(utils.sheet_to_json(book.Sheets.Clientes!)).toEqual([
    { Nome: 'Ana', Número: '5511988880001', Etapa: 2, Status: 'COMPROU', Data: expect.any(String) },
    { Nome: 'Eva', Número: '5511988880003', Etapa: 4, Status: 'OPT-OUT', Data: expect.any(String) },
  ])
})

test('customers of other days are a click away, and days in the wrong order become the present one', async () => {
  const { page, screen, customer } = await openFunnel()
  await customer('Ana').waitFor()
  await screen.getByLabel('Data Início:').fill('01/01/2020')
  await screen.getByLabel('Data Fim:').fill('31/01/2020')
  await screen.getByText('Clientes fora destas datas: 3').waitFor()
  await screen.getByRole('button', { name: 'Mostrar todos' }).click()
  await customer('Ana').waitFor()
  await screen.getByLabel('Data Início:').fill('01012030')
  await screen.getByRole('searchbox').fill('eva')
  await page.getByText('Data inicial não pode ser maior que a data final.').waitFor()
  await customer('Eva').waitFor()
  expect(await screen.getByRole('listitem').count()).toBe(1)
})
