/*
 * Works the follow-up screen in an opened window and traces what is saved there to its effects:
 * the messages a customer receives, the files on disk and the settings of the main process. The
 * tests share openScreen, which goes through the menu as a user does. Saving a step only puts it
 * into the table; the button for all settings has to follow before the effects are checked.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { openWindow } from '../../testing.ts'

/**
 * Settings passed in override the key that is given here. `press` searches only inside the screen
 * and wants the exact name; the file picker and the button for all settings are reached through
 * `page`.
 */
async function openScreen(settings: Partial<InstanceSettings> = {}) {
  const { world, page } = await openWindow({ settings: { OPENAI_KEY: 'key', ...settings } })
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Follow Up' }).click()
  const screen = page.getByRole('region', { name: 'Follow Up' })
  const press = (name: string) => screen.getByRole('button', { name, exact: true }).click()
  return { world, page, screen, press }
}

test('what the owner writes reaches a silent customer at its time, with its file', async () => {
  const { world, page, screen, press } = await openScreen()
  writeFileSync(join(world.home, 'ofertas.pdf'), '%PDF-1.7')
  await screen.getByRole('switch').first().press('Space')
  await screen.getByText('Texto Fixo').click()
  const silence = screen.getByLabel('Tempo de Inatividade')
  // Typed key by key, so that the minus sign passes through the field's own handling. After the
  // blur the number field must not hold text that the browser cannot read as a number.
  await silence.pressSequentially('-120')
  await silence.blur()
  expect(await silence.evaluate((field: HTMLInputElement) => field.validity.badInput)).toBe(false)
  await silence.fill('10')
  // The test passes no steps of its own, so this removes one that the window starts with.
  await press('Excluir 1')
  await screen.getByLabel('Prévia da Mensagem/Prompt').fill('Ainda quer o bolo?')
  // Refused, because the waiting time is still zero. The text stays in the form and is not typed
  // again before the second save.
  await press('Salvar')
  await page.getByText('Por favor, adicione um tempo maior que 0.').waitFor()
  // Goes beyond the 59 of the field on purpose: 90 minutes are stored as '00', '01', '30' and
  // listed as one hour and 30 minutes.
  await screen.getByLabel('Minutos').fill('90')
  await screen.getByRole('button', { name: 'Clique para selecionar o arquivo' }).click()
  await page.getByRole('button', { name: 'ofertas.pdf' }).dblclick()
  await press('Salvar')
  await screen.getByText('1 hora e 30 minutos depois').waitFor()
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()

  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('Oi')
  // Ten minutes of silence and 90 of waiting make 100, which lies between the two checks: after 95
  // minutes the file must not have come, after 105 it must.
  await world.passes('95m')
  expect(ana.inbox).not.toContainEqual(expect.objectContaining({ fileName: 'ofertas.pdf' }))
  await world.passes('10m')
  // The file comes before the text. The pattern fixes only how the text begins.
  expect(ana.inbox.slice(-2)).toMatchObject([
    { fileName: 'ofertas.pdf' },
    { text: expect.stringMatching(/^Ainda quer o bolo\?/) },
  ])
})

test('a file that two steps send stays until the last of them is gone, and that is saved', async () => {
  const step = { tempo: { dias: '00', horas: '00', minutos: '10' }, prompt: 'Oi', midia: 'ofertas.pdf' }
  const { world, page, press } = await openScreen({
    TABEL_FOLLOW_UP: [
      { ...step, id: '1' },
      { ...step, id: '2' },
    ],
  })
  const file = join(world.home, 'pexa-gpt-auth', 'arquivos-followUp', 'ofertas.pdf')
  writeFileSync(join(world.home, 'ofertas.pdf'), '')
  // Uses the same call as saveStep, so that the file named by both steps exists in the folder.
  await world.window.call('copiar-arquivo-followUp', join(world.home, 'ofertas.pdf'), 'ofertas.pdf', 'default')
  const save = async () => {
    await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
    await page.getByText('Configurações salvas com sucesso!').waitFor()
  }
  // Once step 1 has lost its file and that is saved, step 2 is the only one that still names it.
  await press('Editar 1')
  await press('Remover ofertas.pdf')
  await press('Salvar')
  await save()
  await press('Excluir 2')
  await page.getByText('Follow Up excluído com sucesso!').waitFor()
  // The removal has changed the table but is not saved yet, so the file must still be there.
  expect(existsSync(file)).toBe(true)
  await save()
  // Polled, because the file may disappear a moment after the message of success.
  await expect.poll(() => existsSync(file)).toBe(false)
})

test('each step keeps its own file, whatever the files are called', async () => {
  const { world, page, screen, press } = await openScreen({ TABEL_FOLLOW_UP: [] })
  const { settings } = await import('../../../main/state.ts')
  // Both rounds write to the same path and pick the same name; only the content differs. If the
  // second copy replaced the first, both steps would read 'Torta'.
  for (const offer of ['Bolo', 'Torta']) {
    writeFileSync(join(world.home, 'ofertas.pdf'), offer)
    await screen.getByLabel('Prévia da Mensagem/Prompt').fill(offer)
    await screen.getByLabel('Minutos').fill('90')
    await screen.getByRole('button', { name: 'Clique para selecionar o arquivo' }).click()
    await page.getByRole('button', { name: 'ofertas.pdf' }).dblclick()
    await press('Salvar')
    await screen.getByRole('listitem').getByText(offer, { exact: true }).waitFor()
  }
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()
  // The stored names themselves are not checked, only that each leads to the content picked for
  // its step, in the order of the steps.
  const files = settings.get('default')!.TABEL_FOLLOW_UP.map(({ midia }) => midia)
  const folder = join(world.home, 'pexa-gpt-auth', 'arquivos-followUp')
  expect(files.map(name => readFileSync(join(folder, name), 'utf8'))).toEqual(['Bolo', 'Torta'])
})

test('the engine that writes gets a model of its own, and the owner hears that it has no key', async () => {
  // FOLLOW_UP has to be on, since Writer passes on the text about a missing key only then.
  const { page, screen } = await openScreen({ OPENAI_KEY: '', FOLLOW_UP: 'habilitada' })
  await screen.getByText('Sem uma chave, nenhum follow-up é escrito.').waitFor()
  await screen.getByRole('button', { name: 'Colocar a chave' }).click()
  await page.getByLabel('OpenAI Key').fill('key')
  await page.keyboard.press('Enter')
  // With the OpenAI key entered, the message is about the key of the chosen engine instead.
  // Choosing GPT makes it go away.
  await screen.getByText('Sem a chave do GROK, quem escreve é o GPT.').waitFor()
  await screen.getByRole('combobox', { name: 'Modelo de IA' }).click()
  await page.getByRole('option', { name: 'GPT', exact: true }).click()
  await screen.getByText('Sem a chave').waitFor({ state: 'hidden' })
  // The spaces try out `trimmed` on the keyword field: ' COMPREI ' has to arrive as 'COMPREI'.
  await screen.getByLabel('Palavra-chave').first().fill(' COMPREI ')
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()
  const { settings } = await import('../../../main/state.ts')
  expect(settings.get('default')).toMatchObject({
    IA_FOLLOW_UP: 'GPT',
    MODEL_IA_FOLLOW_UP: 'gpt-6-luna',
    PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP: 'COMPREI',
  })
})
