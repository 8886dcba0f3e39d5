import { expect, test } from 'vitest'
import { documentIn } from './document.ts'

const cpf = '12345678909'
const cnpj = '12345678000195'

test.each([
  ['12345678909', cpf],
  [' 123.456.789-09 ', cpf],
  ['123 456 789 / 09', cpf],
  ['1234 5678 909', cpf],
  ['Meu CPF é 123.456.789-09, obrigada!', cpf],
  ['cpf:12345678909', cpf],
  ['CPF12345678909', cpf],
  ['São 2 boletos\n123.456.789-09\n2', cpf],
  ['123.456.789-09 (ou sem pontos: 12345678909)', cpf],
  ['É da empresa: 12.345.678/0001-95.', cnpj],
  ['12.abc.345/01de-35', '12ABC34501DE35'],
  ['o cnpj é 12abc34501de35', '12ABC34501DE35'],
  ['123.456.789-09 ou 987.654.321-00', undefined],
  ['123.456.789-0', undefined],
  ['eu cpf 123456789', undefined],
  ['Meu telefone é +55 11 98888-7777', undefined],
  ['34191.79001 01043.510047 91020.150008 6 94700000012990', undefined],
  ['Quero a segunda via', undefined],
  ['', undefined],
])('the document in "%s" is %s', (typedText, expected) => {
  expect(documentIn(typedText)).toBe(expected)
})
