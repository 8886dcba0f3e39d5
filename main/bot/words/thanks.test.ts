import { expect, test } from 'vitest'
import { hasGotIt, isOnlyThanks } from './thanks.ts'

test.each([
  ['Muito obrigada! 😊', true],
  ['obrigada flor 🌸', true],
  ['ok, brigadinha viu', true],
  ['Obrigado pela ajuda, boa noite!', true],
  ['valeu, até sexta 👍', true],
  ['👍', true],
  ['Great, thank you so much for your help!', true],
  ['Thanks and see you on Friday', true],
  ['lovely, thanks x', true],
  ['Cheers mate, see you Thursday!', true],
  ['Thank you so much for today!', true],
  ['¡Muchas gracias por todo, buenas noches!', true],
  ['Muchas gracias señorita, que Dios la bendiga 🙏', true],
  ['obrigadaaa 😍', true],
  ['Ah ok, entendi, obrigada!', true],
  ['Ótimo, obrigado doutor', true],
  ['Tudo certo, boa noite e obrigada', true],
  ['Pra você também!', true],
  ['Oh great, thanks for letting me know', true],
  ['Muy bien, gracias por la info', true],
  ['tudo bem?', false],
  ['ótimo', false],
  ['ok, aguardo', false],
  ['sim, obrigada', false],
  ['valeu kkkk', true],
  ['Good morning', false],
  ['Thanks, and the haircut?', false],
  ['Gracias, quiero dos', false],
  ['Boa noite', false],
  ['flor', false],
  ['até sexta', false],
  ['obrigada, e a escova?', false],
  ['obrigada, quero duas', false],
  ['', false],
])('%j only says thanks or goodbye: %j', (text, isThanks) => {
  expect(isOnlyThanks(text)).toBe(isThanks)
})

test.each([
  ['chegou! obrigada 😋', true],
  ['Chegou certinho 🙏', true],
  ['já recebi, valeu', true],
  ['Chegou!', true],
  ['It arrived, thank you!', true],
  ['just got it, thanks!', true],
  ['Got it, thanks!', false],
  ['chegou fria', false],
  ['não chegou', false],
  ['chegou?', false],
  ['chegou só uma, obrigada', false],
  ['obrigada', false],
])('%j says that it has arrived: %j', (text, hasIt) => {
  expect(hasGotIt(text)).toBe(hasIt)
})
