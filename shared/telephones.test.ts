import { expect, test } from 'vitest'
import { type Row, shortTelephonesIn, telephoneIn, telephonesIn, telephonesTyped } from './telephones.ts'

test.each<[text: string, telephone?: string]>([
  ['(11) 98888-7777', '(11) 98888-7777'],
  ['+55 (11) 98888-7777', '+55 (11) 98888-7777'],
  ['Ana: 11 98888 7777\r', '11 98888 7777'],
  ['11.98888.7777 (Ana)', '11.98888.7777'],
  ['1133334444 / 11988887777', '1133334444'],
  ['+55 11 98888-7777 ::: +55 11 3333-4444', '+55 11 98888-7777'],
  ['5511988887777@s.whatsapp.net', '5511988887777'],
  ['119.876.543-21'],
  ['119876543-21'],
  ['CPF 11987654321'],
  ['12.345.678/0001-90'],
  ['05/01/2027 10:30:45'],
  ['2027-01-05 10'],
  ['1.250.000.000,00'],
  ['1.250.000.000'],
  ['R$ 1250000000'],
  ['99999-9999'],
])('%j holds the telephone %j', (text, telephone) => expect(telephoneIn(text)).toBe(telephone))

test.each<[text: string, telephones: string[], others?: string[]]>([
  ['5511988887777;5511977776666', ['5511988887777', '5511977776666']],
  ['(11) 98888-7777, 11 97777 6666\nLia', ['(11) 98888-7777', '11 97777 6666'], ['Lia']],
  ['11 98888-7777 +55 11 97777-6666 1133334444', ['11 98888-7777', '+55 11 97777-6666', '1133334444']],
  ['11 98888-7777 e 11 97777-6666 / 11 3333-4444', ['11 98888-7777', '11 97777-6666', '11 3333-4444']],
  ['5511988887777000001', [], ['5511988887777000001']],
  ['05/01/2027 10:30, 97777-6666', [], ['05/01/2027 10:30', '97777-6666']],
  [' \n', []],
])('%j holds the telephones %j', (text, telephones, others = []) => {
  expect(telephonesTyped(text)).toEqual({ telephones, others })
})

const [ana, bia] = ['11988887777', '21977776666']

test.each<[string, Row[], string[]]>([
  [
    'the column that says so',
    [
      ['Nome', 'CPF', 'Telefone', 'Última visita'],
      ['Ana', '11987654321', ana, '45992'],
      ['Bia', '119.876.543-21', bia],
    ],
    [ana, bia],
  ],
  [
    'the mobile number, or else another one',
    [['Clientes de 2026'], ['Cliente', 'Tel.', 'Celular'], ['Ana', '1133334444', ana], ['Bia', '2133334444', '']],
    [ana, '2133334444'],
  ],
  [
    'the column that looks like it, where none says so',
    [
      ['Ana', '52998224725', ana],
      ['Bia', '39053344705', bia],
    ],
    [ana, bia],
  ],
  [
    'no column of another thing',
    [
      ['Nome', 'Pedido'],
      ['Ana', '11987654321'],
    ],
    [],
  ],
  ['several in each line of a plain list', [[ana, bia], ['31966665555']], [ana, bia, '31966665555']],
  ['a list from abroad', [['34600111222'], ['34600111333']], ['34600111222', '34600111333']],
  ['an empty sheet', [], []],
])('of a table it takes %s', (_, rows, telephones) => expect(telephonesIn(rows)).toEqual(telephones))

test('a table tells which customers have a telephone without its area code', () => {
  const rows = [
    ['Nome', 'Pedido', 'Telefone', 'Fixo'],
    ['Ana', '30001234', '98888-7777', ''],
    ['Bia', '30001235', '21 97777-6666', '3333-4444'],
    ['Caio', '30001236', '', '33334444'],
    ['Edu', '30001236', '9 8888.7777 (zap)', ''],
    ['Davi', '30001237', '', ''],
  ]
  expect(shortTelephonesIn(rows)).toEqual(['98888-7777', '33334444', '9 8888.7777 (zap)'])
})
