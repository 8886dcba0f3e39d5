import { type BookType, utils, write } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { rowsIn } from '../../../ui/numbers/sheet.ts'
import { firstCells, readNumbers } from './import.ts'

test('a text file has one number in a line, whatever its ending looks like', async () => {
  const file = new File(
    ['\uFEFF11999999999\r\n+55 (11) 99999-9999\r\n\r\n12345\r\n11999999999;5521977776666'],
    'clientes.TXT',
  )
  expect(await readNumbers(file)).toEqual(['5511999999999', '+5511999999999', '5511999999999', '5521977776666'])
})

type Cell = string | number | null

test.each<[string, BookType, Cell[][], string[]]>([
  ['long numbers in full, without the headings', 'xlsx', [['Telefone'], [5511999999999]], ['5511999999999']],
  ['older files', 'biff8', [['Telefone'], ['11999999999']], ['11999999999']],
  ['the first filled cell, wherever it stands', 'xlsx', [['a', 'b'], [null, 1], [], ['', 2, 3], [4]], ['1', '2', '4']],
  ['an empty sheet', 'xlsx', [], []],
])('of a spreadsheet it takes %s', (_, bookType, rows, cells) => {
  const book = utils.book_new()
  utils.book_append_sheet(book, utils.aoa_to_sheet(rows))
  utils.book_append_sheet(book, utils.aoa_to_sheet([['outra'], [9]]))
  expect(firstCells(rowsIn(write(book, { type: 'array', bookType })), true)).toEqual(cells)
})
