import { beforeEach, expect, test } from 'vitest'
import { defaultSettings } from '../../../shared/defaults.ts'
import type { InstanceSettings, NumberList } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import { getFormattedNumbers, isAllowedToProcess } from './index.ts'

const ANA = '5521987654321@s.whatsapp.net'
const LID = '123456789@lid'

const use = (changes: Partial<InstanceSettings>) => settings.set('default', { ...defaultSettings, ...changes })
const lists = (...numeros: string[]): NumberList[] => [
  { nome: 'lista 1', numeros: ['000'] },
  { nome: 'Clientes', numeros },
]
const exclusion = (...numbers: string[]) => ({
  LISTA_EXCLUSAO: 'habilitada' as const,
  NAO_RESPONDER: lists(...numbers),
  LISTA_SELECIONADA_EXCLUIR: 'Clientes',
})
const vip = (...numbers: string[]) => ({
  LISTA_RESPONDER: 'habilitada' as const,
  SOMENTE_RESPONDER: lists(...numbers),
  LISTA_SELECIONADA_RESPONDER: 'Clientes',
})

beforeEach(() => settings.clear())

const cases: [what: string, changes: Partial<InstanceSettings>, chat: string, isAllowed: boolean][] = [
  ['no lists', {}, ANA, true],
  ['excluded', exclusion('+55 (21) 98765-4321'), ANA, false],
  ['excluded without the ninth digit', exclusion('', '55 21 8765 4321'), ANA, false],
  ['excluded without the country code', exclusion('(21) 98765-4321'), ANA, true],
  ['excluded by a list that is off', { ...exclusion('5521987654321'), LISTA_EXCLUSAO: 'desabilitada' }, ANA, true],
  ['excluded by another list', { ...exclusion('5521987654321'), LISTA_SELECIONADA_EXCLUIR: 'clientes' }, ANA, true],
  ['a VIP', vip('5521987654321'), ANA, true],
  ['no VIP', vip('5521987654322'), ANA, false],
  ['VIPs without a number', vip('', 'sem número'), ANA, true],
  ['VIPs of a list that is missing', { ...vip('5521987654322'), LISTA_SELECIONADA_RESPONDER: 'x' }, ANA, true],
  ['a VIP who is excluded', { ...exclusion('5521987654321'), ...vip('5521987654321') }, ANA, false],
  ['an unknown number among the excluded', exclusion('5521987654321'), LID, true],
  ['an unknown number among VIPs', vip('5521987654321'), LID, false],
]

test.each(cases)('%s', (_, changes, chat, isAllowed) => {
  use(changes)
  expect(isAllowedToProcess('default', chat)).toBe(isAllowed)
})

test('a list of any length is prepared once for all messages, and a saved change counts at once', () => {
  const numbers = Array.from({ length: 10_000 }, (_, index) => `+55 (21) 9${String(index).padStart(8, '0')}`)
  use(exclusion(...numbers))
  const { excludedNumbersFormatted } = getFormattedNumbers('default')
  expect(isAllowedToProcess('default', ANA)).toBe(true)
  expect(getFormattedNumbers('default').excludedNumbersFormatted).toBe(excludedNumbersFormatted)
  use(exclusion(...numbers, ANA))
  expect(isAllowedToProcess('default', ANA)).toBe(false)
})
