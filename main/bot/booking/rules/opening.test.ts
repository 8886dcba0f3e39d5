import { beforeEach, expect, test, vi } from 'vitest'
import { newSettings } from '../../../../shared/defaults.ts'
import { settings } from '../../../state.ts'
import {
  verificarDisponibilidadeData,
  verificarDisponibilidadeDataHora,
  verificarDisponibilidadeDataHoraTavrel,
  verificarDisponibilidadeDataTavrel,
  verificarSeEstaNoHorarioDePausa,
  verificarSeEstaNoHorarioDePausaTavrel,
} from './opening.ts'

// A Thursday, 21:30 in São Paulo.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-06T00:30:00Z') }))

const at = (date: string, time: string) => `${date}T${time}:00.000-03:00`
const accepted = { success: true }

function open(hours: Partial<Record<'segunda' | 'quinta' | 'sabado', [inicio: string, fim: string]>>): void {
  const record = newSettings()
  for (const [day, [inicio, fim]] of Object.entries(hours) as ['segunda', [string, string]][]) {
    record.DIAS_ATIVOS[day] = true
    record.HORARIOS[day] = { inicio, fim }
  }
  record.HORARIOS_PAUSA.segunda = { inicio: '12:00', fim: '13:00' }
  record.HORARIOS_PAUSA.sabado = { inicio: ':', fim: ':' }
  settings.set('loja', record)
}

test('a shop says on which days it serves', () => {
  open({ quinta: ['08:00', '18:00'], sabado: ['08:00', '12:00'] })
  const answers = ['05/03/2026', '04/03/2026', '10/03/2026'].map(date => verificarDisponibilidadeData(date, 'loja'))
  expect(answers).toEqual([
    accepted,
    {
      success: false,
      mensagem: 'Não é possível agendar para datas passadas. Informe uma nova data para prosseguirmos.',
    },
    { success: false, mensagem: 'Não atendemos tercas. Dias disponíveis:\n5 - Quinta\n7 - Sabado' },
  ])
  expect(verificarDisponibilidadeDataHora(at('2026-03-10', '10:00'), 'loja').mensagem).toMatch(
    /^Não atendemos tercas. Dias disponíveis:\n - Quinta\n - Sabado\nEscolha uma data /,
  )
})

test.each<[string, string, string, boolean]>([
  ['08:00', '18:00', '07:59', false],
  ['08:00', '18:00', '08:00', true],
  ['08:00', '18:00', '18:00', true],
  ['08:00', '18:00', '18:01', false],
  ['22:00', '02:00', '23:00', false],
  ['', '18:00', '00:30', false],
  ['', '18:00', '01:00', true],
  ['08:00', '', '10:00', false],
])('a shop that opens at %j and closes at %j books %s: %s', (inicio, fim, time, isOpen) => {
  open({ segunda: [inicio, fim] })
  const mensagem = `O horário pedido está fora do expediente desse dia: ${inicio} às ${fim}. Informe outro horário!`
  const answer = verificarDisponibilidadeDataHora(at('2026-03-09', time), 'loja')
  expect(answer).toEqual(isOpen ? accepted : { success: false, mensagem })
})

test('nobody books what has begun already, and a late evening belongs to its own day', () => {
  open({ quinta: ['00:00', '23:59'] })
  const answers = ['21:29', '21:30', '23:30'].map(time =>
    verificarDisponibilidadeDataHora(at('2026-03-05', time), 'loja'),
  )
  expect(answers.map(({ success }) => success)).toEqual([false, true, true])
})

test('nobody books a break', () => {
  open({})
  const isFree = (start: string) => verificarSeEstaNoHorarioDePausa(start, 'loja').success
  const monday = ['11:59', '12:00', '13:00', '13:01'].map(time => isFree(at('2026-03-09', time)))
  expect(monday).toEqual([true, false, false, true])
  expect(isFree(at('2026-03-14', '00:00'))).toBe(true)
  expect(verificarSeEstaNoHorarioDePausa(at('2026-03-09', '12:30'), 'loja')).toEqual({
    success: false,
    emPausa: true,
    mensagem: 'Estamos em pausa das 12:00 até 13:00. Por favor, escolha outro horário.',
  })
})

const workingDays = [
  { day: 2, staff_id: 8, start: '07:00', end: '10:00' },
  { day: 2, staff_id: 7, start: '08:30', end: '18:00' },
  { day: '4', staff_id: 7, start: '08:30:00', end: '18:00:00' },
  { day: 1, staff_id: 8, start: '08:00', end: '18:00' },
  { day: 6, staff_id: 7 },
]
const holidays = ['2026-3-11', '2026-03-09']

test.each([
  ['2026-03-04', '10:00', /^Não é possível agendar para datas/],
  ['2026-03-11', '10:00', /^Essa data é um feriado. Escolha outra data.$/],
  ['2026-03-08', '10:00', /^Não atendemos aos domingo. Dias disponíveis:\nSegunda\nQuarta$/],
  ['2026-03-13', '10:00', /^Não atendemos aos sexta. /],
  ['2026-03-09', '08:29', /^O pedido está fora do horário de atendimento \(08:30 às 18:00\)$/],
  ['2026-03-09', '18:01', /fora do horário/],
  ['2026-03-09', '18:00', undefined],
  ['2026-03-18', '08:30', undefined],
])('a staff member who is asked for %s at %s answers %s', (date, time, refusal) => {
  const answer = verificarDisponibilidadeDataHoraTavrel(at(date, time), workingDays, holidays, 7)
  expect(answer).toEqual(refusal ? { success: false, mensagem: expect.stringMatching(refusal) } : accepted)
  if (refusal?.source.includes('fora do horário')) return
  const day = date.split('-').reverse().join('/')
  expect(verificarDisponibilidadeDataTavrel(day, workingDays, holidays, 7).success).toBe(!refusal)
})

test('the first break of a day counts for everybody at the business', () => {
  const breaks = [
    { day: 2, start: '12:00:00', end: '13:00:00' },
    { day: 2, start: '15:00', end: '16:00' },
  ]
  const starts = [at('2026-03-09', '12:30'), at('2026-03-09', '15:30'), at('2026-03-10', '12:30')]
  const answers = starts.map(start => verificarSeEstaNoHorarioDePausaTavrel(start, breaks))
  expect(answers.map(({ emPausa }) => emPausa)).toEqual([true, false, false])
  expect(answers[0]!.mensagem).toContain('das 12:00:00 até 13:00:00.')
})
