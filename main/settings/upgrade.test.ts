import { beforeEach, describe, expect, test, vi } from 'vitest'
import { defaultSettings, newSettings } from '../../shared/defaults.ts'
import { convertOldListFormat, isSettingsOutdated, mergeSettings, rebuildSettings } from './upgrade.ts'

const logged: string[] = []

beforeEach(() => {
  logged.length = 0
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockImplementation(line => logged.push(line))
})

const without = (...keys: string[]) =>
  Object.fromEntries(Object.entries(newSettings()).filter(([key]) => !keys.includes(key)))

test('a new record shares nothing with another one, nor one weekday with the next', () => {
  const record = newSettings()
  record.HORARIOS.segunda.inicio = '08:00'
  record.SOMENTE_RESPONDER[0]!.numeros.push('5511988887777')
  expect(record.HORARIOS.terca.inicio).toBe('')
  expect(newSettings()).toEqual(defaultSettings)
  expect(() => defaultSettings.SOMENTE_RESPONDER[0]!.numeros.push('1')).toThrow()
})

describe('lists in the old format', () => {
  const named = (...numeros: unknown[]) => [{ nome: 'lista 1', numeros }]
  test.each([
    ['numbers get a name', { SOMENTE_RESPONDER: ['1', '2'] }, { SOMENTE_RESPONDER: named('1', '2') }],
    ['the first element decides', { SOMENTE_RESPONDER: ['1', {}] }, { SOMENTE_RESPONDER: named('1', {}) }],
    ['an empty list stays', { SOMENTE_RESPONDER: [] }, { SOMENTE_RESPONDER: [] }],
    ['so does a named one', { SOMENTE_RESPONDER: named('1') }, { SOMENTE_RESPONDER: named('1') }],
  ])('%s', (_, stored, converted) => {
    expect(convertOldListFormat(stored)).toMatchObject(converted)
  })

  test('the converted list becomes the selected one', () => {
    const stored = { NAO_RESPONDER: ['1'], LISTA_SELECIONADA_EXCLUIR: 'amigos' }
    expect(convertOldListFormat(stored).LISTA_SELECIONADA_EXCLUIR).toBe('lista 1')
  })
})

describe('a stored record is outdated', () => {
  const essential = ['AI_SELECTED', 'DIAS_ATIVOS', 'HORARIOS', 'SOMENTE_RESPONDER', 'NAO_RESPONDER']
  const others = Array.from({ length: 94 }, (_, index) => `OUTRA_${index}`)
  const holding = (keys: string[]) => Object.fromEntries(keys.map(key => [key, null]))
  const hundred = holding([...essential, 'LISTA_DE_ARQUIVOS_COMPLETA', ...others])
  const lacking = (missing: string[]) => holding(Object.keys(hundred).filter(key => !missing.includes(key)))

  test.each([
    ['when it lacks more than one key in twenty', lacking(others.slice(0, 6)), /: 6, 6\.0%\)$/],
    ['but not for one in twenty', lacking(others.slice(0, 5)), undefined],
    ['when it lacks an essential one', lacking(['HORARIOS', 'NAO_RESPONDER']), /^⚠️.*: HORARIOS$/],
    ['but not for one that holds nothing', hundred, undefined],
    ['when it is no record', [], /: 100, 100\.0%\)$/],
    ['nor when it is nothing', null, /: 100, 100\.0%\)$/],
  ])('%s', (_, stored, line) => {
    expect(isSettingsOutdated(stored, hundred)).toBe(line !== undefined)
    expect(logged).toEqual(line ? [expect.stringMatching(line)] : [])
  })
})

test('what a record lacks is added at every depth, and nothing else changes', () => {
  const stored = { ...without('HORARIOS_PAUSA'), HORARIOS: { segunda: { inicio: '08:00' } }, CAMPOS: null, EXTRA: 1 }
  const completed = mergeSettings({ ...stored, CONTAS_GOOGLE: [], OPENAI_TEMPERATURE: '0.5' }, defaultSettings)
  const HORARIOS = { ...newSettings().HORARIOS, segunda: { inicio: '08:00', fim: '' } }
  const kept = { CAMPOS: null, EXTRA: 1, CONTAS_GOOGLE: [], OPENAI_TEMPERATURE: '0.5' }
  expect(completed).toEqual({ ...newSettings(), HORARIOS, ...kept })
  expect(logged.map(line => line.match(/(\w+)\.\.\.$/)?.[1])).toEqual([
    'domingo',
    'fim',
    'terca',
    'quarta',
    'quinta',
    'sexta',
    'sabado',
    'HORARIOS_PAUSA',
  ])
})

describe('a record that is built anew', () => {
  test.each([
    ['keeps false, 0 and empty texts', { QUEBRAR_MENSAGENS: false, OPENAI_TEMPERATURE: 0, GATILHO_ATIVAR_IA: '' }],
    ['keeps edited numbers', { HORAS_PARA_REATIVAR_IA: 1.5, GROK_TOKENS: '500', TEMPO_INATIVIDADE_FOLLOW_UP: '30' }],
    ['keeps lists', { SOMENTE_RESPONDER: [], TABEL_FOLLOW_UP: [], BLACKLIST_DISPARO_INTELIGENTE: ['5511988887777'] }],
    ['keeps what has no default', { FLUXOS: [{ id: '1' }], TIPO_CALENDARIO: 'tavrel', ONDRIX_API_KEY: 'key' }],
    ['keeps the typed parts of a duration', { HORAS_PARA_REATIVAR_IA_days: 2 }],
    ['keeps the name it had', { instanceId: 'antiga' }],
  ])('%s', (_, stored) => {
    expect(rebuildSettings(stored, 'loja')).toMatchObject({ ...newSettings(), instanceId: 'loja', ...stored })
  })

  test.each([[{ CAMPOS: [], LANG: null, DIAS_ATIVOS: 'todos', GROK_TOKENS: 'muitos', VERSAO: 1 }], [null], [['a']]])(
    'takes the default for what makes no sense: %j',
    stored => {
      const rebuilt = rebuildSettings(stored, 'loja')
      expect(rebuilt).toEqual({ ...newSettings(), instanceId: 'loja' })
      expect(Object.keys(rebuilt).at(-1)).toBe('instanceId')
    },
  )
})
