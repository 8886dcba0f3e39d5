import { expect, test } from 'vitest'
import type { CampaignRecord } from './campaigns.ts'
import { estimateCampaignDuration, outlookOf } from './estimate.ts'

const careful = { modoConservador: true, intervaloMensagens: 5, pausaAposMensagens: 1 }
const fixed = { modoConservador: false, intervaloMensagens: 30, pausaAposMensagens: 10 }
const REST = 122.5

test.each([
  ['nobody', careful, 0, 0],
  ['one number', careful, 1, 2],
  ['all numbers before the first pause', careful, 19, 38 + 18 * REST],
  ['a pause after the last number', careful, 20, 40 + 19 * REST + 390],
  ['one round of pauses', careful, 100, 200 + 99 * REST + 390 + 270 + 690 + 1200],
  ['the pauses from the first again', careful, 120, 240 + 119 * REST + 2550 + 390],
  ['the owner’s own pace', fixed, 25, 50 + 24 * 30 + 2 * 600],
  ['the days that WhatsApp makes it take', { ...fixed, porDia: 12 }, 25, 2 * 86_400 + 2],
  ['its own pace where WhatsApp puts up with more', { ...fixed, porDia: 1000 }, 2, 34],
  ['an interval at random', { ...fixed, intervaloMensagens: { min: 20, max: 40 } }, 2, 4 + 30],
])('the estimate counts %s', (_, pace, count, seconds) => {
  expect(estimateCampaignDuration(pace, count)).toBe(seconds * 1000)
})

const now = Date.parse('2027-01-04T10:00')
const of = (id: number, time: string, status: CampaignRecord['status'] = 'em aguardo') =>
  ({ ...fixed, id, status, numeros: ['1', '2', '3'], dataHoraInicio: `2027-01-04T${time}` }) as CampaignRecord
/** Two rests and the typing. */
const DURATION_MS = 66_000

test('a campaign that is sent waits for no other', () => {
  const running = of(1, '11:00', 'em execução')
  expect(outlookOf(running, [running, of(2, '09:00')], now)).toEqual({ at: now })
})

test.each<[string, CampaignRecord[], at: number, after?: number]>([
  ['its own time', [of(2, '08:00', 'concluido')], now + 3_600_000],
  ['the one that is sent now', [of(2, '10:59', 'em execução')], now + 3_600_000],
  ['one that begins before it', [of(2, '10:59')], now + 3_540_000 + DURATION_MS, 2],
  [
    'two at the same time, of which it is the last',
    [of(2, '11:00'), of(3, '11:00')],
    now + 3_600_000 + 2 * DURATION_MS,
    3,
  ],
  ['none that goes out from another phone', [{ ...of(2, '10:59'), telefone: '5511' }], now + 3_600_000],
  ['none that is held up for longer', [{ ...of(2, '08:00'), esperaAte: now + 7_200_000 }], now + 3_600_000],
  [
    'those behind the one that is sent, and then from the top',
    [of(2, '09:00'), of(3, '09:00', 'em execução'), of(4, '09:00'), of(5, '09:00')],
    now + 3_600_000,
  ],
])('a campaign for 11:00 waits for %s', (_, others, at, after) => {
  const campaign = { ...of(1, '11:00'), telefone: '5521' }
  const outlook = outlookOf(campaign, [...others, campaign], now)
  expect([outlook.at, outlook.after?.id]).toEqual([at, after])
})
