import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { InstanceSettings } from '../shared/settings.ts'
import { openWindow } from './testing.ts'

const unsaved = 'Alterações não salvas. Lembre-se de salvar!'

/** The window as its owner uses it. */
function ownerAt(page: Page) {
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()
  const openAccounts = () => press(/^Conta Selecionada/)
  return {
    press,
    openAccounts,
    sees: (text: string) => page.getByText(text, { exact: true }).first().waitFor(),
    seesNo: (text: string) => page.getByText(text, { exact: true }).first().waitFor({ state: 'hidden' }),
    /** The word with which the owner wakes the assistant in a chat. */
    word: page.getByLabel('Mensagem que irá ativar a IA na conversa.'),
    save: () => press('SALVAR CONFIGURAÇÕES'),
    async showsAccount(name: string) {
      await openAccounts()
      await press(new RegExp(`^${name}`))
      await page.getByRole('button', { name: `Conta Selecionada: ${name}` }).waitFor()
    },
    async adds(name: string, shownAs = name) {
      await openAccounts()
      await page.getByLabel('Adicionar Nova Conta do WhatsApp:').fill(name)
      await page.keyboard.press('Enter')
      await page.getByRole('button', { name: `Conta Selecionada: ${shownAs}` }).waitFor()
    },
  }
}

/** What the main process holds of an account. */
async function settingsOf(instanceId: string): Promise<InstanceSettings | undefined> {
  const { settings } = await import('../main/state.ts')
  return settings.get(instanceId)
}

test('edits wait for their own account and are saved into no other', async () => {
  const { page } = await openWindow({ paired: false })
  const owner = ownerAt(page)
  await owner.word.fill('Volte')
  await owner.sees(unsaved)

  await owner.adds('Filial')
  await owner.seesNo(unsaved)
  expect(await owner.word.inputValue()).toBe('Ativar IA')
  await owner.word.fill('Acorde')
  await owner.save()
  await owner.sees('Configurações salvas com sucesso!')
  expect((await settingsOf('Filial'))?.GATILHO_ATIVAR_IA).toBe('Acorde')
  expect((await settingsOf('default'))?.GATILHO_ATIVAR_IA).toBe('Ativar IA')

  await owner.showsAccount('Padrão')
  await owner.sees(unsaved)
  expect(await owner.word.inputValue()).toBe('Volte')
  await owner.word.fill('Ativar IA')
  await owner.seesNo(unsaved)
})

test('what one window saves shows in the other, beside what its owner is changing there', async () => {
  const { world, page } = await openWindow({ paired: false })
  const other = await page.context().browser()!.newPage()
  await other.goto(world.windowAddress)
  const [here, there] = [ownerAt(page), ownerAt(other)]
  const off = 'Mensagem que irá desativar a IA na conversa.'
  await other.getByLabel(off).fill('Pausa')
  await here.word.fill('Volte')
  await here.save()
  await expect.poll(() => there.word.inputValue()).toBe('Volte')
  await there.save()
  await expect.poll(() => page.getByLabel(off).inputValue()).toBe('Pausa')
  expect(await settingsOf('default')).toMatchObject({ GATILHO_ATIVAR_IA: 'Volte', GATILHO_DESATIVAR_IA: 'Pausa' })
})

test('a save that fails leaves the edits to be saved again', async () => {
  const { world, page } = await openWindow({ paired: false })
  const owner = ownerAt(page)
  const folder = join(world.home, 'pexa-gpt-auth')
  await owner.word.fill('Volte')
  rmSync(folder, { recursive: true })
  writeFileSync(folder, '')
  await owner.save()
  await owner.sees('Erro ao salvar configurações!')
  await owner.sees(unsaved)
  rmSync(folder)
  mkdirSync(folder)
  await owner.save()
  await owner.sees('Configurações salvas com sucesso!')
  expect(await page.getByText('Configurações salvas com sucesso!').count()).toBe(1)
})

test('an account is given the settings of another one, a new name, and goes', async () => {
  const LISTA_DE_ARQUIVOS_COMPLETA = [{ nome: 'lista 1', arquivos: ['tabela.pdf'], prompts: ['preços'] }]
  const BLACKLIST_DISPARO_INTELIGENTE = ['5511988887777']
  const settings = { GATILHO_ATIVAR_IA: 'Volte', LISTA_DE_ARQUIVOS_COMPLETA, BLACKLIST_DISPARO_INTELIGENTE }
  const { world, page } = await openWindow({ paired: false, settings })
  await world.saveSettings({ BLACKLIST_DISPARO_INTELIGENTE: ['5511977776666'] }, 'Filial')
  const owner = ownerAt(page)
  await owner.adds('filial', 'Filial')
  await owner.openAccounts()
  await owner.press('Copiar Configurações')
  await page.getByRole('combobox', { name: 'Instância' }).click()
  await page.getByRole('option', { name: 'Padrão' }).click()
  await owner.press('Copiar Configurações')
  await owner.sees('Configurações copiadas com sucesso!')
  await page.getByText('adicione-os de novo').click()
  expect(await owner.word.inputValue()).toBe('Volte')

  await owner.openAccounts()
  await owner.press('Editar')
  await page.keyboard.press('Escape')
  await owner.press('Editar')
  await page.getByLabel('Novo nome').fill('padrão')
  await page.keyboard.press('Enter')
  await owner.sees('Já existe uma instância com esse nome!')
  await page.getByLabel('Novo nome').fill('Praia')
  // Pressed twice at once: a later press would open the name again.
  await Promise.all([page.keyboard.press('Enter'), page.keyboard.press('Enter')])
  await owner.sees('Instância renomeada para Praia com sucesso!')
  await page.keyboard.press('Escape')
  await owner.sees('Conta Selecionada: Praia')
  await owner.sees(unsaved)
  await owner.save()
  await owner.sees('Configurações salvas com sucesso!')
  expect(await page.getByRole('alert').count()).toBe(0)
  expect((await settingsOf('Praia'))?.GATILHO_ATIVAR_IA).toBe('Volte')
  const optOuts = (await settingsOf('Praia'))?.BLACKLIST_DISPARO_INTELIGENTE
  expect(optOuts).toEqual(['5511977776666', '5511988887777'])
  expect(await settingsOf('Filial')).toBeUndefined()

  await owner.openAccounts()
  await owner.press('Excluir')
  await page.getByRole('dialog', { name: 'Excluir' }).getByRole('button', { name: 'Excluir' }).click()
  await owner.sees('Você foi movido para a instância padrão.')
  await page.keyboard.press('Escape')
  await owner.sees('Conta Selecionada: Padrão')
  expect(await settingsOf('Praia')).toBeUndefined()
})

test('an account comes back from its backup, and on its line', async () => {
  const { world, page } = await openWindow()
  const owner = ownerAt(page)
  await owner.word.fill('Volte')
  await owner.save()
  await owner.press('Backup')
  await owner.press('Exportar Backup')
  await owner.press('Salvar')
  await page.locator('[role=dialog]:focus-within').getByText('Backup criado com sucesso!').waitFor()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })

  await owner.word.fill('Acorde')
  await owner.save()
  await owner.press('Backup')
  await owner.press('Importar (Substituir)')
  await page.getByRole('button', { name: /\.pexa$/ }).dblclick()
  await owner.press('Substituir')
  await owner.sees('Backup restaurado com sucesso!')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  expect(await owner.word.inputValue()).toBe('Volte')
  await world.passes('5s')
  await owner.openAccounts()
  await owner.sees('Conectado')
  await page.keyboard.press('Escape')

  await owner.press('Backup')
  await owner.press('Importar (Nova Instância)')
  await page.getByRole('button', { name: /\.pexa$/ }).dblclick()
  await page.getByRole('button', { name: /^Conta Selecionada: restored-/ }).waitFor()
  await page
    .getByRole('status')
    .filter({ hasText: /^Backup restaurado com sucesso!Instância: restored-/ })
    .waitFor()
})
