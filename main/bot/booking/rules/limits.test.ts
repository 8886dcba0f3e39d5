import { beforeEach, expect, test, vi } from 'vitest'
import { newSettings } from '../../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { en } from '../../../../window/i18n/en.ts'
import { es } from '../../../../window/i18n/es.ts'
import { ptBr } from '../../../../window/i18n/pt-br.ts'
import { ptPt } from '../../../../window/i18n/pt-pt.ts'
import { pauseLength, verificarAntecedencia, verificarDistanciaMaximaAgendamento } from './limits.ts'

const NOW = Date.parse('2026-03-05T12:00:00Z')
beforeEach(() => void vi.useFakeTimers({ now: NOW }))

const having = (changes: Partial<InstanceSettings>) => ({ ...newSettings(), ...changes })
const startIn = (minutes: number) => new Date(NOW + minutes * 60_000).toISOString()
const HOUR = 60
const DAY = 24 * HOUR

const languages = [ptBr, ptPt, es, en].map(({ agendamentoT }) => agendamentoT)
type Option = keyof (typeof languages)[number]
const labels = (option: Option) => [...new Set(languages.map(texts => texts[option]))]

test.each<[Option, number]>([
  ['15minutos', 15],
  ['30minutos', 30],
  ['45minutos', 45],
  ['1hora', HOUR],
  ['2horas', 2 * HOUR],
  ['3horas', 3 * HOUR],
  ['4horas', 4 * HOUR],
  ['12horas', 12 * HOUR],
  ['24horas', 24 * HOUR],
])('a lead time of %s is kept in every language', (option, minutes) => {
  for (const TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO of labels(option)) {
    const shop = having({ TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO })
    expect(verificarAntecedencia(startIn(minutes), shop)).toBe(true)
    expect(verificarAntecedencia(startIn(minutes - 1), shop)).toBe(false)
  }
})

test.each<[Option, number]>([
  ['1semana', 7],
  ['2semanas', 14],
  ['3semanas', 21],
  ['1mes', 30],
  ['2meses', 60],
])('nobody books more than %s ahead in any language', (option, days) => {
  for (const DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO of labels(option)) {
    const shop = having({ DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO })
    expect(verificarDistanciaMaximaAgendamento(startIn(days * DAY), shop)).toBe(true)
    expect(verificarDistanciaMaximaAgendamento(startIn(days * DAY + 1), shop)).toBe(false)
  }
})

test('without a limit every start is fine, and with one that is not known none is', () => {
  const areKept = (label: string) => {
    const shop = having({
      TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO: label,
      DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO: label,
    })
    return [verificarAntecedencia(startIn(-1), shop), verificarDistanciaMaximaAgendamento(startIn(999 * DAY), shop)]
  }
  for (const label of labels('naoLimitar')) expect(areKept(label)).toEqual([true, true])
  for (const label of ['1 dia', '1 Hora', '']) expect(areKept(label)).toEqual([false, false])
})

test.each<[Option, number]>([
  ['15minutos', 15],
  ['30minutos', 30],
  ['45minutos', 45],
  ['1hora', HOUR],
  ['2horas', 2 * HOUR],
  ['1dia', DAY],
  ['2dias', 2 * DAY],
  ['3dias', 3 * DAY],
  ['1semana', 7 * DAY],
  ['naoLimitar', HOUR],
  ['3horas', HOUR],
])('a pause of %s is %i minutes long in every language', (option, minutes) => {
  for (const label of labels(option)) expect(pauseLength(label)).toBe(minutes * 60_000)
})
