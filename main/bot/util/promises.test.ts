import { expect, test } from 'vitest'
import { promisesMore } from './promises.ts'

test.each([
  ['Vou olhar a câmera e te falo', true],
  ['Te respondo à tarde, tá?', true],
  ['Só um minutinho, por favor', true],
  ['Já volto!', true],
  ['Deixa comigo, vou te mandar o termo amanhã', true],
  ['Let me check and I’ll get back to you', true],
  ['I’ll ask Tom', true],
  ['We’ll call you tomorrow', true],
  ['Déjame ver y te aviso', true],
  ['We’ll see you at five', false],
  ['Achei! Tá guardada', false],
  ['Faço por 35', false],
  ['Você me avisa quando chegar?', false],
  ['Vi o seu exame, está tudo bem', false],
])('%j promises more: %j', (text, isPromise) => {
  expect(promisesMore(text)).toBe(isPromise)
})
