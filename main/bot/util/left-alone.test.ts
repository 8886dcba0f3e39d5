import { expect, test } from 'vitest'
import { wantsToBeLeftAlone } from './left-alone.ts'

test.each([
  ['Para de me mandar mensagem!!', true],
  ['quem é você? não quero mais receber propaganda', true],
  ['Não me mande mais nada, por favor', true],
  ['não manda mais', true],
  ['quero parar de receber mensagens', true],
  ['Não quero mais essas mensagens.', true],
  ['me tira dessa lista', true],
  ['Tirem meu número daí', true],
  ['chega de spam', true],
  ['Please stop texting me', true],
  ["Who is this? Don't text me again", true],
  ['No me manden más mensajes', true],
  ['Quiero que me den de baja', true],
  ['não quero receber hoje, só amanhã', false],
  ['não me manda mais o azul', false],
  ['por que vocês não me mandam mais ofertas?', false],
  ['tira isso da lista', false],
  ['não recebi nada', false],
  ['não quero parar de receber as ofertas', false],
  ['não quero deixar de receber ofertas', false],
  ['não quero mais nada, obrigada', false],
  ['apaga meu número antigo, o novo é este', false],
  ['para mandar mensagem é aqui?', false],
  ['não quero', false],
])('%j asks for no more messages: %j', (text, isAsked) => {
  expect(wantsToBeLeftAlone(text)).toBe(isAsked)
})
