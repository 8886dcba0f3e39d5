import { expect, test } from 'vitest'
import { keepsFacts } from './facts.ts'

const offer = 'Só até sexta, 25/12: bolo por R$ 10,00! https://loja.example/bolo?de=milho'

test.each([
  ['Oi! Passe aqui até sexta (25/12): o bolo sai por *R$ 10,00*. Veja: https://loja.example/bolo?de=milho.', true],
  ['Só até sexta, 25/12: bolo por R$ 9,00! https://loja.example/bolo?de=milho', false],
  ['Só até sexta, 25/12: bolo por R$ 10,00! https://loja.example/bolo', false],
  ['Só até sexta, 25/12: bolo por R$ 10,00, com 20% de desconto! https://loja.example/bolo?de=milho', false],
  ['Até sexta, 25/12, tem bolo! https://loja.example/bolo?de=milho', false],
  ['Olá, [Nome]! Só até sexta, 25/12: bolo por R$ 10,00! https://loja.example/bolo?de=milho', false],
])('%j may go out in its place: %s', (varied, isKept) => expect(keepsFacts(offer, varied)).toBe(isKept))
