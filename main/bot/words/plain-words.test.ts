import { expect, test } from 'vitest'
import { entryIn } from './entries.ts'
import { givesUpIn } from './giving-up.ts'
import { isWord, plainWords } from './plain-words.ts'
import { holdsYes, yesOrNoIn } from './yes-and-no.ts'

test.each([
  ['SAIR', 'sair'],
  [' "Sair"! 👍', 'sair'],
  ['*SAIR*, por favor 🙏', 'sair'],
  ['Não desejo receber alertas.', 'nao desejo receber alertas'],
  ['sair?', 'sair?'],
  ['Obrigada', 'obrigada'],
])('the plain words of %j are %j', (text, words) => {
  expect(plainWords(text)).toBe(words)
})

test.each([
  ['sair da lista', 'Sair da lista ', true],
  ['*SAIR DA LISTA*. Obrigada!', 'Sair da lista', true],
  ['sair da lista?', 'Sair da lista', false],
  ['não quero sair da lista', 'Sair da lista', false],
  ['Não, obrigado!', 'NÃO, OBRIGADO', true],
  ['não', 'NÃO, OBRIGADO', false],
  [' 🛑', '🛑', true],
  ['👍', '🛑', false],
  ['!', '', false],
  ['', ' ', false],
])('%j is the word %j: %j', (text, word, isSaid) => {
  expect(isWord(text, word)).toBe(isSaid)
})

test.each([
  ['Sim.', 'yes'],
  ['SIM', 'yes'],
  ['sim\npor favor', 'yes'],
  ['Sim, pode', 'yes'],
  ['Pode ser', 'yes'],
  ['isso mesmo', 'yes'],
  ['pode confirmar', 'yes'],
  ['pode ser às 15h', undefined],
  ['só isso', undefined],
  ['ok', undefined],
  ['sim quero 😊', 'yes'],
  ['👍🏽', 'yes'],
  ['simmm!!', 'yes'],
  ['aham', 'yes'],
  ['nãooo', 'no'],
  ['Não', 'no'],
  ['não, obrigada!', 'no'],
  ['Não quero', 'no'],
  ['nada, só isso mesmo', 'no'],
  ['👎', 'no'],
  ['Yes, please!', 'yes'],
  ['yeah, go ahead', 'yes'],
  ['Yes, that’s fine', 'yes'],
  ['Please do!', 'yes'],
  ['yep works for me thx', 'yes'],
  ['no I’m good, cheers', 'no'],
  ['I don’t think so', 'no'],
  ['not interested thanks', 'no'],
  ['Not really', 'no'],
  ['Don', undefined],
  ['Sí, claro', 'yes'],
  ['No, thank you very much', 'no'],
  ['não tenho interesse, obrigada', 'no'],
  ['no me interesa', 'no'],
  ['no, that’s all', 'no'],
  ['No, muchas gracias', 'no'],
  ['simón', 'yes'],
  ['órale, sí porfa', 'yes'],
  ['nel', 'no'],
  ['ya no, gracias', 'no'],
  ['ya les dije que no', 'no'],
  ['já disse que não!', 'no'],
  ['no, así está bien, gracias', 'no'],
  ['sim, mas às 15h', undefined],
  ['yes, but at 3', undefined],
  ['no sé', undefined],
  ['não sei', undefined],
  ['quero', undefined],
  ['sim?', undefined],
  ['Simone', undefined],
  ['não gosto de franja', undefined],
  ['', undefined],
] as const)('%j says %j', (text, answer) => {
  expect(yesOrNoIn(text)).toBe(answer)
})

test.each([
  ['sim, pode cancelar', true],
  ['blz', true],
  ['tá bom, bora', true],
  ['confirma aí', true],
  ['sim\nnão vou conseguir ir', true],
  ['sim\nnão', false],
  ['sim\nnão, espera!', false],
  ['sim\npera aí', false],
  ['perfect', true],
  ['o do Tiago', false],
  ['that works', true],
  ['yes\nhang on', false],
  ['yes\nactually no, I can come', false],
  ['quero marcar um corte', false],
  ['está bien', true],
  ['por favor', true],
  ['sí\nno, espérate', false],
])('%j holds a yes: %j', (text, isYes) => {
  expect(holdsYes(text)).toBe(isYes)
})

test.each([
  ['desisti', true],
  ['Deixa pra lá 😅', true],
  ['não quero mais, obrigada', true],
  ['cancela', true],
  ['fica pra próxima 😘', true],
  ['já comprei em outro lugar, obrigada', true],
  ['já marquei com a Bia pessoalmente, obrigada', true],
  ['já marquei o corte, falta a escova', false],
  ['Quero sair do agendamento', true],
  ['amanhã\nesquece', true],
  ["I don't want it anymore", true],
  ['I changed my mind, sorry', true],
  ['actually never mind', true],
  ['maybe another time, thanks', true],
  ['Ya no lo quiero, gracias', true],
  ['ay no, ya mejor luego te aviso', true],
  ['luego de las 5', false],
  ['mejor otro día', false],
  ['I don’t want to', false],
  ['não quero', false],
  ['não quero mais nada além disso', false],
  ['cancelar o corte de sexta', false],
  ['Deixa a franja mais comprida', false],
])('%j gives up: %j', (text, isOver) => {
  expect(givesUpIn(text)).toBe(isOver)
})

test.each([
  ['2', 2],
  [' 12 ', 12],
  ['3, por favor', 3],
  ['dois', 2],
  ['Um.', 1],
  ['a opção três', 3],
  ['Número 4!', 4],
  ['O segundo.', 2],
  ['o 1º', 1],
  ['vou querer a 2', 2],
  ['1 ou 2', undefined],
  ['a segunda', 2],
  ['segunda', undefined],
  ['pode ser quinta', undefined],
  ['à uma', undefined],
  ['A terceira opção, por favor.', 3],
  ['um segundo...', undefined],
  ['the second one, please', 2],
  ['Option three', 3],
  ['El segundo, por favor', 2],
  ['one second', undefined],
  ['no one', undefined],
  ['2?', undefined],
  ['-1', undefined],
  ['2 cortes', undefined],
  ['hum...', undefined],
])('%j chooses the entry %s', (text, entry) => {
  expect(entryIn(text)).toBe(entry)
})
