import { expect, test } from 'vitest'
import type { DurationKey, InstanceSettings } from '../../shared/settings.ts'
import { type DurationUnit, durationParts, withDurationPart } from './durations.ts'

const wait = 'SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA'
const first = 'TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS'
const pause = 'HORAS_PARA_REATIVAR_IA'

const cases: [DurationKey, string | number, DurationUnit, string, number, number[]][] = [
  [wait, '10', 'minutes', '1', 70, [0, 0, 1, 10]],
  [wait, '', 'seconds', '', 0, [0, 0, 0, 0]],
  [wait, 90061, 'seconds', '90', 90150, [1, 1, 1, 90]],
  [first, '5', 'hours', '30', 108005, [0, 30, 0, 5]],
  [pause, '24', 'minutes', '30', 24.5, [1, 0, 30, 0]],
  [pause, 0, 'seconds', '7', 7 / 3600, [0, 0, 0, 7]],
]

test.each(cases)('%s of %s with %s set to "%s" is %s', (key, stored, unit, typed, total, shown) => {
  const settings = { [key]: stored } as unknown as InstanceSettings
  const edited = { ...settings, ...withDurationPart(settings, key, unit, typed) }
  expect(edited[key]).toBe(total)
  expect(Object.values(durationParts(edited, key))).toEqual(shown)
})

test('what is corrected while it is typed does not add up', () => {
  let settings = { [pause]: '24' } as unknown as InstanceSettings
  for (const [unit, typed] of [
    ['days', '0'],
    ['minutes', '9'],
    ['minutes', '90'],
    ['minutes', '30'],
    ['seconds', '6'],
    ['seconds', '60'],
    ['seconds', '600'],
  ] as const)
    settings = { ...settings, ...withDurationPart(settings, pause, unit, typed) }
  expect(Object.values(durationParts(settings, pause))).toEqual([0, 0, 30, 600])
})
