import { type BookType, CFB, utils, write } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { firstColumnOf } from './index.ts'

type Rows = (string | number | null)[][]

function workbook(bookType: BookType, ...sheets: Rows[]): Buffer {
  const book = utils.book_new()
  for (const rows of sheets) utils.book_append_sheet(book, utils.aoa_to_sheet(rows))
  return write(book, { type: 'buffer', bookType, compression: true })
}

/** A small file that unpacks to this many megabytes, whatever its directory says. */
function zipBomb(megabytes: number): Buffer {
  const container = CFB.utils.cfb_new()
  for (let part = 0; part < megabytes / 10; part++) {
    CFB.utils.cfb_add(container, `/xl/worksheets/sheet${part}.xml`, Buffer.alloc(10 * 2 ** 20))
  }
  const zip: Buffer = CFB.write(container, { type: 'buffer', fileType: 'zip', compression: true })
  for (let entry = zip.indexOf('PK\x01\x02'); entry >= 0; entry = zip.indexOf('PK\x01\x02', entry + 4)) {
    zip.writeUInt32LE(1000, entry + 24)
  }
  return zip
}

test.each<[string, BookType, Rows[], string[]]>([
  [
    'texts, and no numbers',
    'xlsx',
    [[['Telefone'], ['+55 (11) 98888-7777'], [5511988887777], ['123']]],
    ['Telefone', '+55 (11) 98888-7777', '123'],
  ],
  ['the first sheet', 'xlsx', [[['um']], [['dois']]], ['um']],
  [
    'the first column that holds anything',
    'xlsx',
    [
      [
        [null, 'b2'],
        [null, 'b3', 'c3'],
      ],
    ],
    ['b2', 'b3'],
  ],
  ['names, where they stand before the numbers', 'xlsx', [[['Ana', '5511988887777']]], ['Ana']],
  ['older files', 'biff8', [[['5511988887777']]], ['5511988887777']],
  ['an empty sheet', 'xlsx', [[]], []],
])('reads %s', async (_, bookType, sheets, column) => {
  expect(await firstColumnOf(workbook(bookType, ...sheets))).toEqual(column)
})

test('refuses what is cut off or unpacks without end, and goes on with the next file', async () => {
  const good = workbook('xlsx', [['5511988887777']])
  const cutOff = firstColumnOf(good.subarray(0, good.length / 2))
  const bomb = firstColumnOf(zipBomb(200))
  const next = firstColumnOf(good)
  await expect(cutOff).rejects.toThrow()
  await expect(bomb).rejects.toThrow()
  expect(await next).toEqual(['5511988887777'])
})
