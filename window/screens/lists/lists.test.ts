import { existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { utils, write } from '@e965/xlsx'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newSettings } from '../../../shared/defaults.ts'
import type { NumberList } from '../../../shared/settings.ts'
import type { WorldOptions } from '../../../simulator/index.ts'
import { openWindow } from '../../testing.ts'

/** The window with a screen of the menu on display. */
async function openScreen(name: string, { settings, ...options }: WorldOptions = {}) {
  const { world, page } = await openWindow({
    settings: { OPENAI_KEY: 'key', TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: '0', ...settings },
    ...options,
  })
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name }).click()
  const screen = page.getByRole('region', { name, exact: true })
  const press = (button: string) => page.getByRole('button', { name: button, exact: true }).click()
  return { world, page, screen, press }
}

async function save(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()
}

function spreadsheet(...rows: (string | number)[][]) {
  const book = utils.book_new(utils.aoa_to_sheet(rows))
  return { name: 'clientes.XLSX', mimeType: '', buffer: write(book, { type: 'buffer', bookType: 'xlsx' }) as Buffer }
}

test('only the customers of an imported list are answered', async () => {
  const { world, page, screen, press } = await openScreen('Lista VIP', { answers: ['Olá, Ana!'] })
  await screen.getByRole('switch').press('Space')
  await screen.getByLabel('Criar nova lista').first().fill('Clientes')
  await page.keyboard.press('Enter')
  await screen
    .locator('input[type=file]')
    .setInputFiles(
      spreadsheet(['Nome', 'Telefone'], ['Ana', 11988887777], ['Rui', '+55 (21) 97777-6666'], ['Lia', 966665555]),
    )
  await screen.getByText('2 números encontrados').waitFor()
  await press('Importar para Lista')
  await page.getByText('2 números importados com sucesso!').waitFor()
  await screen.getByRole('searchbox').fill('21 97777')
  await press('Remover +5521977776666')
  await save(page)

  const [ana, rui] = [world.phone('5511988887777', 'Ana'), world.phone('5521977776666', 'Rui')]
  await ana.writes('Oi')
  await rui.writes('Oi')
  await world.passes('1m')
  expect([ana.received, rui.received]).toEqual([['Olá, Ana!'], []])
})

test('the owner is told of a number that no customer writes from', async () => {
  const numeros = ['11988887777', 'Maria']
  const { page, screen } = await openScreen('Lista VIP', {
    paired: false,
    settings: { SOMENTE_RESPONDER: [{ nome: 'lista 1', numeros }] },
  })
  await screen.getByRole('listitem').getByText('Falta o 55.').waitFor()
  await screen.getByRole('listitem').getByText('Não é um telefone.').waitFor()
  const field = screen.getByLabel('Digite um número para responder')
  await field.fill('11 96666-5555, 97777-6666')
  await page.keyboard.press('Enter')
  await page.getByText('Não é um telefone com DDD: 97777-6666').waitFor()
  await field.fill('11 96666-5555, 21 97777-6666')
  await page.keyboard.press('Enter')
  await screen.getByText('Na lista: 5511966665555, 5521977776666').waitFor()
  expect(await screen.getByRole('listitem').count()).toBe(4)
})

test('the Tab key gets past a list of thousands, and the arrow keys walk through it', async () => {
  const numeros = Array.from({ length: 10_000 }, (_, index) => String(5511980000000 + index))
  const { page, screen } = await openScreen('Lista VIP', {
    paired: false,
    settings: { SOMENTE_RESPONDER: [{ nome: 'lista 1', numeros }] },
  })
  const focused = async (name: string) => {
    const button = screen.getByRole('button', { name, exact: true })
    await expect.poll(() => button.evaluate(element => element === document.activeElement)).toBe(true)
  }
  await screen.getByRole('searchbox').focus()
  await page.keyboard.press('Tab')
  for (let row = 1; row <= 20; row++) {
    await page.keyboard.press('ArrowDown')
    await focused(`Remover ${numeros[row]}`)
  }
  await page.keyboard.press('Tab')
  await focused('Limpar Lista')
})

test('a file that the owner adds reaches the customer who asks for it', async () => {
  const { world, page, screen, press } = await openScreen('Lista de Arquivos', {
    answers: [{ kind: 'caption', answer: 'Bom apetite!' }],
  })
  writeFileSync(join(world.home, 'cardápio.pdf'), '%PDF-1.7')
  await screen.getByRole('switch').press('Space')
  await screen.getByLabel('Insira o Prompt').fill('Quero o cardápio')
  await screen.getByLabel('Mensagem (Opcional)').fill('Um momento!')
  await screen.getByRole('button', { name: 'Clique para selecionar um arquivo' }).click()
  await page.getByRole('button', { name: 'cardápio.pdf' }).dblclick()
  await screen.getByRole('button', { name: 'cardápio.pdf' }).waitFor()
  await press('Adicionar Arquivo')
  await page.getByText('Arquivo adicionado com sucesso!').waitFor()
  await save(page)

  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('quero o cardápio')
  await world.passes('1m')
  expect(ana.inbox).toMatchObject([{ text: 'Um momento!' }, { fileName: 'cardápio.pdf' }, { text: 'Bom apetite!' }])
})

test('two files of the same name both reach who asks for them, and leave one by one', async () => {
  const { world, page, screen, press } = await openScreen('Lista de Arquivos')
  await screen.getByRole('switch').press('Space')
  for (const price of ['R$ 10', 'R$ 20']) {
    writeFileSync(join(world.home, 'preços.pdf'), `%PDF-1.7 ${price}`)
    await screen.getByLabel('Insira o Prompt').fill(`Tabela de ${price}`)
    await screen.getByRole('button', { name: 'Clique para selecionar um arquivo' }).click()
    await page.getByRole('button', { name: 'preços.pdf', exact: true }).dblclick()
    await press('Adicionar Arquivo')
    await screen.getByText(`Tabela de ${price}`).waitFor()
  }
  await save(page)
  const ana = world.phone('5511988887777', 'Ana')
  const gets = async (prompt: string) => {
    const before = ana.inbox.length
    await ana.writes(prompt)
    await world.passes('1m')
    return ana.inbox.slice(before).flatMap(({ file }) => file?.toString() ?? [])
  }
  expect(await gets('Tabela de R$ 10')).toEqual(['%PDF-1.7 R$ 10'])
  await press('Remover preços.pdf')
  await screen.getByText('Tabela de R$ 10').waitFor({ state: 'hidden' })
  await save(page)
  expect(await gets('Tabela de R$ 20')).toEqual(['%PDF-1.7 R$ 20'])
})

test('a file leaves its list with its prompt and message, and none leaves by a slip', async () => {
  const list = {
    nome: 'lista 1',
    arquivos: ['a.pdf', 'b.pdf', 'c.pdf', 'b.pdf'],
    prompts: ['mapa', 'preços', 'fotos', 'cardápio'],
    mensagens: ['Aqui!', 'De hoje.'],
  }
  const { world, page, screen, press } = await openScreen('Lista de Arquivos', {
    paired: false,
    settings: { LISTA_DE_ARQUIVOS_COMPLETA: [list] },
  })
  const { settings } = await import('../../../main/state.ts')
  const folder = join(world.home, 'pexa-gpt-auth', 'arquivos')
  mkdirSync(folder, { recursive: true })
  for (const name of list.arquivos) writeFileSync(join(folder, name), '')

  rmSync(join(folder, 'c.pdf'))
  await press('Remover a.pdf')
  await page.getByText('Arquivo removido com sucesso!').waitFor()
  const missing = screen.getByText('Este arquivo não está nesta conta')
  await expect.poll(() => missing.count()).toBe(1)
  await press('Remover c.pdf')
  await screen.getByText('c.pdf').waitFor({ state: 'detached' })
  await screen.getByRole('button', { name: 'Remover b.pdf' }).last().click()
  await screen.getByText('cardápio', { exact: true }).waitFor({ state: 'detached' })
  await press('Limpar Lista')
  await page.keyboard.press('Escape')
  await save(page)
  expect(settings.get('default')!.LISTA_DE_ARQUIVOS_COMPLETA).toEqual([
    { nome: 'lista 1', arquivos: ['b.pdf'], prompts: ['preços'], mensagens: ['De hoje.'] },
  ])
  expect(existsSync(join(folder, 'b.pdf'))).toBe(true)

  await press('Limpar Lista')
  await page.getByRole('dialog').getByRole('button', { name: 'Limpar Lista' }).click()
  await screen.getByText('Ainda não há arquivos nesta lista.').waitFor()
  expect(existsSync(join(folder, 'b.pdf'))).toBe(false)
})

test('lists that cannot be shown cost their own screen, not the window', async () => {
  const { page, screen, press } = await openScreen('Lista de Exclusão', { paired: false })
  const { sendIPCToFrontend } = await import('../../../main/shell/index.ts')
  const NAO_RESPONDER = [{ nome: 'lista 1' } as NumberList]
  sendIPCToFrontend('load_settings_reply', { ...newSettings(), NAO_RESPONDER }, 'default')
  await screen.getByText('As configurações desta conta não puderam ser lidas.').waitFor()
  await press('Menu')
  await press('Início')
  await page.getByRole('heading', { name: 'Desconectado do WhatsApp' }).waitFor()
})
