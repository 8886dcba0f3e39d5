import { type BookType, utils, write } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { rowsIn } from './sheet.ts'

test.each<BookType>(['xlsx', 'biff8'])('the first sheet of a workbook keeps long numbers in full (%s)', bookType => {
  const book = utils.book_new(utils.aoa_to_sheet([[null, 'Telefone'], [], [null, 5511999999999]]))
  utils.book_append_sheet(book, utils.aoa_to_sheet([['outra'], [9]]))
  expect(rowsIn(write(book, { type: 'array', bookType }))).toEqual([
    ['', 'Telefone'],
    ['', '5511999999999'],
  ])
})
