import { utils, write } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { localTime } from '../../../main/bot/campaigns/testing.ts'
import { HOUR_MS } from '../../../shared/units.ts'
import { openWindow } from '../../testing.ts'

/** Customers as shops keep them: the telephones in all forms, one of them twice, and other long numbers beside them. */
function sheetOf(numbers: string[]) {
  const forms = [
    (number: string) => Number(number.slice(2)),
    (number: string) => `(${number.slice(2, 4)}) ${number.slice(4, 9)}-${number.slice(9)}`,
    (number: string) => `+${number}`,
  ]
  const rows = [...numbers, numbers[0]!].map((number, place) => [
    `Cliente ${place}`,
    11987654321 + place,
    forms[place % forms.length]!(number),
    '12/03/2026',
  ])
  const book = utils.book_new(utils.aoa_to_sheet([['Nome', 'CPF', 'Telefone', 'Última visita'], ...rows]))
  return { name: 'clientes.xlsx', mimeType: '', buffer: write(book, { type: 'buffer', bookType: 'xlsx' }) as Buffer }
}

// So many customers take a busy computer longer than other tests may.
test('a campaign reaches 500 customers through a limit, a crash and an edit, and its owner can tell at any moment how far it is', async () => {
  const { world, page } = await openWindow({
    settings: {
      OPENAI_KEY: 'key',
      DISPARO_INTELIGENTE_ATIVO: true,
      AUTO_CONNECT_WHATSAPP: true,
      OPT_OUT_FOLLOWUP: 'habilitada',
    },
  })
  world.network.limits.strangersPerDay = 200
  const customers = Array.from({ length: 500 }, (_, place) => world.phone(String(5511988880000 + place)))
  const screen = page.getByRole('region', { name: 'Disparo Inteligente' })

  async function opensWindow() {
    await page.clock.setFixedTime(world.clock.now())
    await page.goto(world.windowAddress)
    await page.getByRole('button', { name: 'Menu' }).click()
    await page.getByRole('navigation').getByRole('button', { name: 'Disparo Inteligente' }).click()
  }
  const submits = async (name: string) => {
    await screen.getByRole('button', { name }).click()
    await page.getByRole('button', { name: 'Aceitar e continuar' }).click()
  }
  /** What the owner reads of the campaign when he looks after so long. */
  async function readsAfter(duration: string): Promise<string> {
    await world.passes(duration)
    await opensWindow()
    return screen.getByRole('list', { name: 'Campanhas' }).innerText()
  }

  await opensWindow()
  await screen.locator('input[type=file]').setInputFiles(sheetOf(customers.map(({ number }) => number)))
  await screen.getByText('Números: 500').waitFor()
  await screen.getByLabel('Mensagem:', { exact: true }).fill('Bolo por R$ 10!')
  const [day, hour] = localTime(new Date(world.clock.now().getTime() + HOUR_MS)).split('T') as [string, string]
  await screen.getByLabel('Data e Hora de Início').fill(day.split('-').reverse().join('/'))
  await screen.getByLabel('Hora de início', { exact: true }).fill(hour)
  await screen.getByLabel('Pausa após X mensagens').fill('100')
  await submits('Adicionar Campanha')
  await screen.getByText('Validados').waitFor()
  await world.passes('1m')
  await page.getByText('Campanha adicionada com sucesso!').waitFor()
  expect(await readsAfter('1m')).toMatch(/EM AGUARDO\s+0 de 500/)
  expect(await readsAfter('2h')).toMatch(/EXECUTANDO\s+1\d\d de 500/)
  expect(await readsAfter('4h')).toMatch(/EM AGUARDO\s+200 de 500/)
  await world.crashes()
  expect(await readsAfter('2m')).toMatch(/EM AGUARDO\s+200 de 500/)

  await screen.getByRole('button', { name: 'Editar' }).click()
  await screen.getByLabel('Mensagem:', { exact: true }).fill('Bolo por R$ 9!')
  await submits('Atualizar')
  await page.getByText('Campanha atualizada com sucesso!').waitFor()
  await customers.at(-1)!.writes('Não desejo receber alertas')

  expect(await readsAfter('1d')).toMatch(/400 de 500/)
  expect(await readsAfter('2d')).toMatch(/CONCLUÍDO\s+500 de 500/)
  const offers = customers.map(({ received }) => received.filter(text => text.startsWith('Bolo')))
  const expected = [...Array(200).fill(['Bolo por R$ 10!']), ...Array(299).fill(['Bolo por R$ 9!']), []]
  expect(offers).toEqual(expected)

  await screen.getByRole('button', { name: 'Editar' }).click()
  await submits('Atualizar')
  await page.getByText('Todos esses números já receberam esta campanha').waitFor()
}, 600_000)
