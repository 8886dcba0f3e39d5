import { expect, test } from 'vitest'
import { defaultSettings } from '../../../shared/defaults.ts'
import { farewellIn } from './farewell.ts'

const words = {
  ...defaultSettings,
  FOLLOW_UP: 'habilitada',
  PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP: 'Sair da lista',
  PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP: '',
} as const

test.each([
  ['sair da lista', true],
  ['Sair da lista!', true],
  [' SAIR DA LISTA. ', true],
  ['sair da lista?', false],
  ['não quero sair da lista', false],
  ['!', false],
  ['', false],
])('"%s" ends the reminders: %s', (text, isOptOut) => {
  expect(farewellIn(text, words)).toEqual({ isOptOut, isBought: false })
})
