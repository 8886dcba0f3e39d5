import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { expect, test } from 'vitest'
import { createWorld } from '../../simulator/testing.ts'

/** The window, a file of the owner's, and the folders that the assistant's files go to. */
async function openWindow() {
  const { window, home } = await createWorld({ paired: false })
  const source = join(home, 'tabela.final.PDF')
  writeFileSync(source, 'R$ 10')
  const instance = join(home, 'pexa-gpt-auth-loja')
  return { window, home, source, instance, filesIn: (folder: string) => readdirSync(join(instance, folder)).sort() }
}

test('the files of an instance are listed, in a folder that is made for them', async () => {
  const { window, home } = await openWindow()
  const list = () => {
    window.send('GET_ARQUIVOS', 'default')
    return window.hears('GET_ARQUIVOS')
  }
  expect(await list()).toEqual([[]])
  mkdirSync(join(home, 'pexa-gpt-auth', 'arquivos', 'fotos'))
  expect(await list()).toEqual([['fotos']])

  writeFileSync(join(home, 'pexa-gpt-auth-notas.txt'), '')
  window.send('GET_ARQUIVOS', 'notas.txt')
  expect(await window.hears('GET_ARQUIVOS')).toEqual([[]])
})

test('the owner picks a file of at most 16 MB', async () => {
  const { window, source } = await openWindow()
  const pick = async (path: string | null) => {
    const answer = window.call('open-file-dialog', [{ name: 'Documentos', extensions: ['pdf'] }])
    const [{ id }] = await window.hears('show-dialog')
    window.send('dialog-answer', id, path)
    return answer
  }
  expect(await pick(null)).toBeNull()
  truncateSync(source, 16 * 2 ** 20)
  expect(await pick(source)).toEqual({ error: false, path: source })
  truncateSync(source, 16 * 2 ** 20 + 1)
  expect(await pick(source)).toEqual({ error: true, message: 'FILE_SIZE_EXCEEDED', size: '16.00' })
  rmSync(source)
  expect(await pick(source)).toEqual({ error: true, message: 'FILE_READ_ERROR' })
})

test('a workbook goes where the owner wants it, and he hears when it cannot', async () => {
  const { window, home } = await openWindow()
  const data = Buffer.from([80, 75, 0, 255]).toString('base64')
  const save = async (path: string | null) => {
    const answer = window.call('save-excel-file', { data, defaultFilename: 'clientes.xlsx' })
    const [question] = await window.hears('show-dialog')
    expect(question).toMatchObject({ kind: 'save', fileName: 'clientes.xlsx' })
    window.send('dialog-answer', question.id, path)
    return answer
  }
  const path = join(home, 'lista.xlsx')
  writeFileSync(path, 'an older one')
  expect(await save(null)).toBeNull()
  await expect(save(join(home, 'falta', 'lista.xlsx'))).rejects.toThrow('ENOENT')
  expect(await save(path)).toBe(path)
  expect([...readFileSync(path)]).toEqual([80, 75, 0, 255])
})

test('files are copied into the folder of their purpose, and deleted from there alone', async () => {
  const { window, source, instance, filesIn } = await openWindow()
  const path = join(instance, 'arquivos', 'foto..jpg')
  expect(await window.call('copiar-arquivo', source, 'foto..jpg', 'loja')).toBe(path)
  expect(readFileSync(path, 'utf8')).toBe('R$ 10')
  await window.call('copiar-arquivo-followUp', source, 'oferta.pdf', 'loja')
  const first = await window.call('copiar-arquivo-disparoInteligente', source, 'loja')
  const second = await window.call('copiar-arquivo-disparoInteligente', source, 'loja')
  expect(first).toMatch(/^mensagem_\d+_[0-9a-z]{1,6}\.PDF$/)
  expect(filesIn('arquivos-campanha')).toEqual([first, second].sort())

  expect(await window.call('excluir-arquivo-followUp', 'foto..jpg', 'loja')).toBe(false)
  expect(await window.call('excluir-arquivo', 'foto..jpg', 'loja')).toBe(true)
  expect(await window.call('excluir-arquivo', 'foto..jpg', 'loja')).toBe(false)
  expect([filesIn('arquivos'), filesIn('arquivos-followUp')]).toEqual([[], ['oferta.pdf']])
})

test('another file of the same name stays beside the first, and the same file lies there once', async () => {
  const { window, source, instance } = await openWindow()
  const names: string[] = []
  for (const price of ['R$ 10', 'R$ 20', 'R$ 30', 'R$ 10', 'R$ 20']) {
    writeFileSync(source, price)
    const path = await window.call('copiar-arquivo', source, 'tabela.final.pdf', 'loja')
    expect(readFileSync(path!, 'utf8')).toBe(price)
    names.push(relative(join(instance, 'arquivos'), path!))
  }
  const [first, second, third] = ['tabela.final.pdf', 'tabela.final (2).pdf', 'tabela.final (3).pdf']
  expect(names).toEqual([first, second, third, first, second])
})

test('what cannot be copied is answered, too', async () => {
  const { window, source, filesIn } = await openWindow()
  const call = window.call as (channel: string, ...payload: unknown[]) => Promise<unknown>
  expect(await call('copiar-arquivo', null, 'tabela.pdf', 'loja')).toBeNull()
  expect(await call('copiar-arquivo', source, null, 'loja')).toBeNull()
  expect(await call('copiar-arquivo-disparoInteligente', `${source}.bak`, 'loja')).toBeNull()
  expect([filesIn('arquivos'), filesIn('arquivos-campanha')]).toEqual([[], []])
})

test('a file that cannot be replaced stays as it was', async () => {
  const { window, source, instance } = await openWindow()
  const path = await window.call('copiar-arquivo', source, 'tabela.pdf', 'loja')
  writeFileSync(source, 'R$ 20')
  // Nothing new fits beside it.
  mkdirSync(join(instance, 'arquivos', '.draft'))
  expect(await window.call('copiar-arquivo', source, 'tabela.pdf', 'loja')).toBeNull()
  expect(readFileSync(path!, 'utf8')).toBe('R$ 10')
})

test('a file chosen from the very folder that it goes to stays whole', async () => {
  const { window, source } = await openWindow()
  const path = await window.call('copiar-arquivo', source, 'tabela.pdf', 'loja')
  expect(await window.call('copiar-arquivo', path!, 'tabela.pdf', 'loja')).toBe(path)
  expect(readFileSync(path!, 'utf8')).toBe('R$ 10')
})

test.each(['', '.', '..', '../settings.json', '..\\settings.json', '/etc/hosts', 'C:settings.json', 'a\0b'])(
  '%j names no file of the assistant',
  async name => {
    const { window, source, instance, filesIn } = await openWindow()
    await window.call('copiar-arquivo', source, 'tabela.pdf', 'loja')
    writeFileSync(join(instance, 'settings.json'), '{}')
    expect(await window.call('copiar-arquivo', source, name, 'loja')).toBeNull()
    expect(await window.call('excluir-arquivo', name, 'loja')).toBe(false)
    await window.call('limpar-arquivos-da-lista', 'lista 1', 'loja', [{ nome: 'lista 1', arquivos: [name] }])
    expect(readFileSync(join(instance, 'settings.json'), 'utf8')).toBe('{}')
    expect(filesIn('arquivos')).toEqual(['tabela.pdf'])
  },
)

test('clearing a list deletes its files, but none that another list needs', async () => {
  const { window, source, instance, filesIn } = await openWindow()
  for (const name of ['a.pdf', 'b.pdf', 'c.pdf']) await window.call('copiar-arquivo', source, name, 'loja')
  const lists = [
    { nome: 'lista 1', arquivos: ['falta.pdf', 'a.pdf', 'b.pdf'] },
    { nome: 'lista 2', arquivos: ['b.pdf', 'c.pdf'] },
    { nome: 'lista 3', arquivos: undefined },
  ]
  expect(await window.call('limpar-arquivos-da-lista', 'Lista 1', 'loja', lists)).toBe(false)
  expect(await window.call('limpar-arquivos-da-lista', 'lista 3', 'loja', lists)).toBe(false)
  await expect(window.call('excluir-lista-e-arquivos', 'lista 3', 'loja', lists)).rejects.toThrow('lista 3')
  await expect(window.call('excluir-lista-e-arquivos', 'lista 1', 'loja', null)).rejects.toThrow('listas')
  expect(filesIn('arquivos')).toEqual(['a.pdf', 'b.pdf', 'c.pdf'])

  expect(await window.call('excluir-lista-e-arquivos', 'lista 1', 'loja', lists)).toBe(true)
  expect(filesIn('arquivos')).toEqual(['b.pdf', 'c.pdf'])
  expect(await window.call('limpar-arquivos-da-lista', 'lista 2', 'loja', lists.slice(1))).toBe(true)
  expect(filesIn('arquivos')).toEqual([])
  expect(existsSync(join(instance, 'arquivos'))).toBe(true)
})
