import { expect, test } from 'vitest'
import { readNumbers } from './import.ts'

test('a text file has one number in a line, whatever its ending looks like', async () => {
  const file = new File(
    ['\uFEFF11999999999\r\n+55 (11) 99999-9999\r\n\r\n12345\r\n11999999999;5521977776666\r\n0034 912 345 678'],
    'clientes.TXT',
  )
  expect(await readNumbers(file)).toEqual([
    '5511999999999',
    '+5511999999999',
    '5511999999999',
    '5521977776666',
    '+34912345678',
  ])
})
