import { expect, test } from 'vitest'
import type { CampaignRecord } from './campaigns.ts'
import { formatarTempo, restAfter, stagedPauses, withPauses } from './pacing.ts'

const shortest = (min: number) => min

/** After which messages a campaign pauses, and for how many seconds beside its usual rest. */
function pausesOf(campaign: Partial<CampaignRecord>, messages: number, usual: number) {
  let current = withPauses({ modoConservador: false, ...campaign })
  const pauses: [message: number, seconds: number][] = []
  for (let message = 1; message <= messages; message++) {
    const { counters, milliseconds } = restAfter(current, false, shortest)
    current = { ...current, ...counters }
    if (milliseconds !== usual * 1000) pauses.push([message, milliseconds / 1000 - usual])
  }
  return { pauses, current }
}

test('a careful campaign takes one staged pause after the other, and begins anew after the last', () => {
  const { pauses, current } = pausesOf({ modoConservador: true }, 125, 45)
  expect(pauses).toEqual([
    [20, 180],
    [35, 180],
    [65, 480],
    [100, 1200],
    [120, 180],
  ])
  expect(current).toMatchObject({ totalEnviadas: 125, cicloAtual: 6, mensagensNoCiclo: 5, pausaAtual: 1 })
})

test.each<[name: string, Partial<CampaignRecord>, pauses: [number, number][], usual: number]>([
  ['pauses after every so many', { intervaloMensagens: 30, pausaAposMensagens: 10 }, [10, 20].map(n => [n, 600]), 30],
  ['without a pause', { intervaloMensagens: 30, pausaAposMensagens: 0 }, [], 30],
  ['with a range', { intervaloMensagens: { min: 30, max: 240 } }, [], 30],
  ['without anything', {}, [], 0],
])('fixed pacing: %s', (_name, campaign, pauses, usual) => {
  expect(pausesOf(campaign, 25, usual).pauses).toEqual(pauses)
})

test('after the last message only a pause that is due is taken', () => {
  const careful = withPauses({ modoConservador: true, mensagensNoCiclo: 19 })
  expect(restAfter(careful, true, shortest).milliseconds).toBe(180_000)
  expect(restAfter({ ...careful, mensagensNoCiclo: 5 }, true).milliseconds).toBe(0)
})

test('rests are whole seconds between both bounds', () => {
  const rests = Array.from({ length: 500 }, () => restAfter({ modoConservador: true }, false).milliseconds / 1000)
  expect(rests.every(rest => Number.isInteger(rest) && rest >= 45 && rest <= 200)).toBe(true)
  const last = withPauses({ modoConservador: true, pausaAtual: 3, mensagensNoCiclo: stagedPauses[3]!.apos })
  expect(restAfter(last, true).milliseconds).toBe(1_200_000)
})

test.each([
  [999, '0s'],
  [125_000, '2m 5s'],
  [3_600_000, '1h 0m 0s'],
  [90_061_000, '25h 1m 1s'],
])('%i milliseconds are %s', (milliseconds, text) => expect(formatarTempo(milliseconds)).toBe(text))
