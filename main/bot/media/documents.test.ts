import { type BookType, CFB, utils, write } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { phoneNumbersIn } from './documents.ts'

type Rows = (string | number | null)[][]

function workbook(bookType: BookType, ...sheets: Rows[]): Buffer {
  const book = utils.book_new()
  for (const rows of sheets) utils.book_append_sheet(book, utils.aoa_to_sheet(rows))
  return write(book, { type: 'buffer', bookType, compression: true, bookSST: true })
}

/** The same workbook with something else in one of its parts. */
function changed(workbook: Buffer, name: string, change: (content: string) => string): Buffer {
  const zip = CFB.read(workbook, { type: 'buffer' })
  const part = CFB.find(zip, name)!
  const content = Buffer.from(change(String(part.content)))
  Object.assign(part, { content, size: content.length })
  return CFB.write(zip, { type: 'buffer', fileType: 'zip' })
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

const [ana, bia] = ['+55 (11) 98888-7777', '5521977776666']

test.each<[string, BookType, Rows[], string[]]>([
  ['texts and numbers', 'xlsx', [[['Telefone'], [` ${ana}`], [5511988886666], [bia]]], [ana, '5511988886666', bia]],
  [
    'ten to fifteen digits',
    'xlsx',
    [[['119888877'], ['1198888777'], ['1'.repeat(15)], ['1'.repeat(16)]]],
    ['1198888777', '1'.repeat(15)],
  ],
  ['the first sheet alone', 'xlsx', [[[ana]], [[bia]]], [ana]],
  ['the column that holds them', 'xlsx', [[['Ana', 39053344705, ana]]], [ana]],
  ['older files', 'biff8', [[[ana]]], [ana]],
  ['an empty sheet', 'xlsx', [[]], []],
])('finds the numbers of %s', async (_, bookType, sheets, numbers) => {
  expect((await phoneNumbersIn(workbook(bookType, ...sheets))).telephones).toEqual(numbers)
})

test('finds a number in a row that lies behind two thousand million empty ones', async () => {
  const farAway = changed(workbook('xlsx', [[ana]]), '/xl/worksheets/sheet1.xml', sheet =>
    sheet.replace('<row r="1">', '<row r="2147483647">').replace(' r="A1"', ''),
  )
  expect(String(farAway)).toContain('2147483647')
  expect((await phoneNumbersIn(farAway)).telephones).toEqual([ana])
})

test('refuses what is cut off, unpacks without end or takes all memory, and goes on with the next file', async () => {
  const good = workbook('xlsx', [[ana]])
  const cutOff = good.subarray(0, good.length / 2)
  const greedy = changed(good, '/xl/sharedStrings.xml', () => `<sst><si><t>${'\n'.repeat(24_000_000)}</t></si></sst>`)
  const refused = [cutOff, zipBomb(200), greedy].map(file => expect(phoneNumbersIn(file)).rejects.toThrow())
  expect((await phoneNumbersIn(good)).telephones).toEqual([ana])
  await Promise.all(refused)
})
