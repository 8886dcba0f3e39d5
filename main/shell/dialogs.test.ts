/*
 * Asks questions through the dialog functions and answers them as the pages of a simulated
 * application would. A page hears 'show-dialog' with an id and sends 'dialog-answer' with the same
 * id, which resolves the promise of the question. So each test holds that promise without awaiting
 * it until a page has answered or closed.
 */
import { mkdirSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { createWorld, until } from '../../simulator/testing.ts'
import { openWindow } from '../../simulator/window.ts'

const filters = [{ name: 'Backup', extensions: ['pexa'] }]

/** The application's own doors, as its features use them. */
async function createDialogs() {
  const world = await createWorld({ paired: false })
  return { world, page: world.window, ...(await import('./index.ts')) }
}

test('a question is on every page until one of them answers', async () => {
  const { world, page, showMessageBox } = await createDialogs()
  const answer = showMessageBox({
    type: 'warning',
    title: 'Restaurar',
    message: 'Substituir?',
    buttons: ['Cancelar', 'Substituir'],
  })
  const [{ id }] = await page.hears('show-dialog')
  const later = await openWindow(world.windowAddress)
  // This page opened after the question was asked and still gets it, under the same id. Both zeros
  // are filled in by messageDialog.
  expect(await later.hears('show-dialog')).toMatchObject([{ id, message: 'Substituir?', defaultId: 0, cancelId: 0 }])

  // With two buttons only 0 and 1 are answers. The 2 and the text are dropped and leave the
  // question pending, so the 1 settles it.
  later.send('dialog-answer', id, 2)
  later.send('dialog-answer', id, 'Substituir')
  later.send('dialog-answer', id, 1)
  expect(await answer).toBe(1)
  expect(await page.hears('close-dialog')).toEqual([id])
  later.close()
})

test('a file dialog shows folders and the files asked for, as long as it is open', async () => {
  const { world, page, showOpenDialog } = await createDialogs()
  const files = join(world.home, 'Área de trabalho')
  mkdirSync(join(files, 'velhos'), { recursive: true })
  // The names try the filter and the order: capitals in the ending still match, 9 comes before 10,
  // and the picture and the hidden file are left out.
  for (const name of ['loja 10.PEXA', 'loja 9.pexa', 'foto.jpg', '.oculto.pexa']) writeFileSync(join(files, name), '')
  symlinkSync(files, join(files, 'atalho'))

  const path = showOpenDialog({ title: 'Abrir', filters })
  const [request] = await page.hears('show-dialog')
  expect(request).toMatchObject({ kind: 'open', folder: world.home })
  const look = (folder: string, name: string) => page.call('look-at-path', request.id, folder, name)
  expect(await look(world.home, 'Área de trabalho')).toEqual({
    path: files,
    kind: 'folder',
    entries: [
      { name: 'atalho', isFolder: true },
      { name: 'velhos', isFolder: true },
      { name: 'loja 9.pexa', isFolder: false },
      { name: 'loja 10.PEXA', isFolder: false },
    ],
  })
  expect(await look(files, 'loja 9.pexa')).toEqual({ path: join(files, 'loja 9.pexa'), kind: 'file' })
  // The name is resolved against the folder, so this leads up to the home folder. A missing place
  // is an answer, not an error.
  expect(await look(files, '../nada')).toEqual({ path: join(world.home, 'nada'), kind: 'missing' })

  page.send('dialog-answer', request.id, join(files, 'loja 9.pexa'))
  expect(await path).toBe(join(files, 'loja 9.pexa'))
  // The answer has removed the request, so even an existing folder is refused now.
  await expect(look(files, '.')).rejects.toThrow()
})

test('a proposed file whose folder is missing is proposed in the home folder; cancelling chooses none', async () => {
  const { world, page, showSaveDialog } = await createDialogs()
  // Nothing has made Downloads in this home, so only the file's name is kept from the path.
  const path = showSaveDialog({ title: 'Salvar', defaultPath: join(world.home, 'Downloads', 'clientes.xlsx'), filters })
  const [request] = await page.hears('show-dialog')
  expect(request).toMatchObject({ kind: 'save', folder: world.home, fileName: 'clientes.xlsx' })
  page.send('dialog-answer', request.id, null)
  expect(await path).toBeUndefined()
})

test('closing the window answers what it asked: nothing is chosen', async () => {
  const { page, showInputDialog, showMessageBox } = await createDialogs()
  const value = showInputDialog()
  // Cancelling is button 1 here and the default stays 0, so the 1 below can only come from
  // cancelId.
  const buttons: [string, string] = ['Substituir', 'Cancelar']
  const choice = showMessageBox({ type: 'warning', title: '', message: '', buttons, cancelId: 1 })
  // The message box asks the system first and reaches the page later. Were the page closed before
  // that, no closing would be left to answer it.
  await page.hears('show-dialog', ({ kind }) => kind === 'message')
  page.close()
  expect([await value, await choice]).toEqual([null, 1])
})

test('an error that no page can show goes to the terminal', async () => {
  const { page, showErrorBox, isPageOpen } = await createDialogs()
  page.close()
  // While the page still counts as open, the error would be shown there and not printed.
  await until(() => !isPageOpen())
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  await showErrorBox('Pexaro já está aberto', 'Veja a outra janela.')
  expect(printed).toHaveBeenCalledWith('❌ Pexaro já está aberto: Veja a outra janela.')
})
