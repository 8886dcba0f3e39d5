import { expect, test } from 'vitest'
import { keepsFacts } from './variation.ts'

const offer = 'Só até sexta, 25/12: bolo por R$ 10,00! https://loja.example/bolo?de=milho'

test.each([
  ['Oi! Passe aqui até sexta (25/12): o bolo sai por R$ 10. Veja: https://loja.example/bolo?de=milho.', true],
  ['O bolo de 25/12, sexta, por *R$ 10,00*: https://loja.example/bolo?de=milho', true],
  ['Só até sexta, 25/12: bolo por R$ 9,00! https://loja.example/bolo?de=milho', false],
  ['Só até sexta, 25/12: bolo por R$ 10,00! https://loja.example/bolo', false],
  ['Só até sábado, 25/12: bolo por R$ 10,00! https://loja.example/bolo?de=milho', false],
  ['Só até sexta, 25/12: bolo por R$ 10,00, com 20% de desconto! https://loja.example/bolo?de=milho', false],
  ['Até sexta, 25/12, tem bolo! https://loja.example/bolo?de=milho', false],
  ['Olá, [Nome]! Só até sexta, 25/12: bolo por R$ 10,00! https://loja.example/bolo?de=milho', false],
  ['Olá, {{nome}}! Só até sexta, 25/12: bolo por R$ 10,00! https://loja.example/bolo?de=milho', false],
])('%j may go out in its place: %s', (varied, isKept) => expect(keepsFacts(offer, varied)).toBe(isKept))

test.each([
  ['Book club on Friday at 6pm, €15', 'Join our book club this Friday, 6pm, for €15!', true],
  ['Book club on Friday at 6pm, €15', 'Join our book club this Saturday, 6pm, for €15!', false],
  ['Book club on Friday', 'Hi (your name)! Book club on Friday', false],
  ['Café gratis el jueves', 'El viernes hay café gratis', false],
])('in place of %j may go out %j: %s', (base, varied, isKept) => expect(keepsFacts(base, varied)).toBe(isKept))
