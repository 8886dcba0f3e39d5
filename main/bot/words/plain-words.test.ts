import { expect, test } from 'vitest'
import { isWord, yesOrNoIn } from './index.ts'

test.each([
  ['sair da lista', 'Sair da lista ', true],
  ['SAIR DA LISTA', 'Sair da lista', true],
  ['“Sair da lista”', 'Sair da lista', true],
  ['*SAIR DA LISTA*, por favor 🙏', 'Sair da lista', true],
  ['Sair da lista. Obrigada!', 'Sair da lista', true],
  ['nao desejo receber alertas', 'NÃO DESEJO RECEBER ALERTAS', true],
  ['2a via', '2ª via', true],
  ['sair', '𝗦𝗔𝗜𝗥', true],
  ['não quero sair da lista', 'Sair da lista', false],
  ['sair', 'Sair da lista', false],
  // The owner's word may be a courtesy itself, or a sign.
  ['Não, obrigado!', 'NÃO, OBRIGADO', true],
  ['não', 'NÃO, OBRIGADO', false],
  [' 🛑', '🛑', true],
  ['👍', '🛑', false],
  // An empty word matches nothing.
  ['!', '', false],
  ['', ' ', false],
])('%j is the word %j: %j', (text, word, isSaid) => {
  expect(isWord(text, word)).toBe(isSaid)
})

test.each([
  ['Sim.', 'yes'],
  ['sim\npor favor', 'yes'],
  ['Sim, pode ser 😊', 'yes'],
  ['Ok', 'yes'],
  ['👍🏽', 'yes'],
  ['Yes, please!', 'yes'],
  ['Sí, claro', 'yes'],
  ['Não', 'no'],
  ['não, obrigada!', 'no'],
  ['Não quero', 'no'],
  ['👎', 'no'],
  ['No, thank you', 'no'],
  ['No, muchas gracias', 'no'],
  ['acho que sim', undefined],
  ['sim, mas às 15h', undefined],
  ['não sei', undefined],
  ['Simone', undefined],
  ['obrigada', undefined],
  ['', undefined],
] as const)('%j says %j', (text, answer) => {
  expect(yesOrNoIn(text)).toBe(answer)
})
