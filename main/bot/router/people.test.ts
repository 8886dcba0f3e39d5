import { expect, test } from 'vitest'
import { orderIn } from './people.ts'

const words = { GATILHO_ATIVAR_IA: 'Ativar IA ', GATILHO_DESATIVAR_IA: 'Desativar IA', MODO_CAMPANHA: false }
const onPhone = { isByPerson: true, isActive: true }
const taken = { isActive: true, isTakenOver: true }

test.each([
  ['a customer asks something', {}, undefined],
  ['somebody writes the word that switches off', { text: 'desativar ia' }, 'switchOff'],
  ['a phone adds a blank to the word', { text: 'desativar ia ' }, 'switchOff'],
  ['the word stands in a sentence', { text: 'como faço para desativar ia' }, undefined],
  ['the word comes with a courtesy', { text: 'Desativar IA, por favor!' }, 'switchOff'],
  ['the owner writes the word that switches off', { ...onPhone, text: 'desativar ia' }, 'switchOff'],
  ['somebody writes the word that switches on', { text: 'ativar ia' }, 'switchOn'],
  ['the owner writes in a chat at work', onPhone, 'takeOver'],
  ['the owner writes to somebody new', { isByPerson: true }, undefined],
  ['the customer writes in a chat that was taken over', taken, undefined],
  ['the owner writes there again', { ...taken, isByPerson: true }, 'takeOver'],
  ['the word that switches off comes too late', { ...taken, text: 'desativar ia' }, undefined],
  [
    'the owner writes it where his first sentence has taken over',
    { ...taken, ...onPhone, text: 'desativar ia' },
    'switchOff',
  ],
  ['the word that switches on ends a take-over', { ...taken, text: 'ativar ia' }, 'switchOn'],
])('%s', (_, situation, order) => {
  expect(orderIn({ text: 'oi', isByPerson: false, isActive: false, isTakenOver: false, ...situation }, words)).toBe(
    order,
  )
})

test('an emptied word is no message without text, and in a campaign the owner takes nothing over', () => {
  const picture = { text: '', isByPerson: true, isActive: true, isTakenOver: false }
  expect(orderIn(picture, { GATILHO_ATIVAR_IA: '', GATILHO_DESATIVAR_IA: '', MODO_CAMPANHA: true })).toBeUndefined()
})
