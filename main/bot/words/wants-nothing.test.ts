import { expect, test } from 'vitest'
import { wantsNothing } from './wants-nothing.ts'

test.each([
  ['Hoje não, obrigado, tô de dieta', true],
  ['Não obrigada. Já jantei', true],
  ['vcs são caros d+, não obrigado', true],
  ['Not today, thanks, I’ve just eaten', true],
  ['No, gracias, ya cené', true],
  ['Não preciso no momento, obrigado', true],
  ['Obrigada, mas no momento não', true],
  ['Ah então deixa, obrigada', true],
  ['hoje não', true],
  ['Essa semana não vai dar, obrigada', true],
  ['Desculpa, número errado', true],
  ['No por el momento, gracias', true],
  ['hoje não abre?', false],
  ['Não preciso da pesada, só da simples', false],
  ['Minha mãe já buscou o óculos, obrigada!', true],
  ['Valeu, já paguei. E o de fevereiro?', false],
  ['Já tenho a receita, obrigada, quero fazer o óculos', false],
  ['Já marquei com a Marli no balcão', true],
  ['já tenho', true],
  ['já sou aluna 😅', true],
  ['Já busquei ontem 😊', true],
  ['Ya lo compré', true],
  ['Já tenho a receita', false],
  ['já chegou', false],
  ['Não, obrigado, quero só a coca', false],
  ['Não, obrigada. E a de amanhã?', false],
  ['Não chegou', false],
  ['', false],
])('%j wants nothing: %j', (text, isNothing) => {
  expect(wantsNothing(text)).toBe(isNothing)
})
