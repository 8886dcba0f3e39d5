import { expect, test } from 'vitest'
import { isReading } from './transcripts.ts'

const long = 'Temos pão, bolo e café fresco todos os dias da semana, das oito da manhã às seis da tarde.'

test.each([
  ['Olá, Ana! Tudo bem?', 'olá ana, tudo bem', true],
  ['Olá, Ana! Tudo bem?', 'Tudo bem, e você?', false],
  ['Olá, Ana! Tudo bem?', 'Olá, Ana! Tudo bem? Olá, Ana! Tudo bem?', false],
  ['Olá, Ana! Tudo bem?', '', false],
  ['O bolo custa R$ 1.250,00. Quer um?', 'O bolo custa mil duzentos e cinquenta reais. Quer um?', true],
  ['O bolo custa dez reais. Quer um?', 'O bolo custa R$ 10. Quer um?', true],
  ['O bolo custa R$ 10. Quer um?', 'O bolo custa. Quer um?', false],
  ['Abrimos das 8h às 18h.', 'Abrimos das oito horas às dezoito horas.', true],
  ['Ligue para (11) 98888-7777.', 'Ligue para onze, nove oito oito oito oito, sete sete sete sete.', true],
  ['Quer às 10:30?', 'Claro, às dez e meia está ótimo para mim, até amanhã, um abraço!', false],
  [long, long.replace('fresco ', '').replace('manhã', 'noite'), true],
  [long, long.slice(0, 60), false],
  [long, `Claro, vou ler o texto para você agora mesmo: ${long}`, false],
  ['👍', '', true],
])('%j, heard as %j: %s', (text, heard, isRead) => {
  expect(isReading(heard, text)).toBe(isRead)
})
