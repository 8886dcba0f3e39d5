import { expect, test } from 'vitest'
import { durationAsRead, estimateCampaignDuration } from './estimate.ts'

const careful = { modoConservador: true, intervaloMensagens: 5, pausaAposMensagens: 1 }
const fixed = { modoConservador: false, intervaloMensagens: 30, pausaAposMensagens: 10 }

test.each([
  [25, fixed, '32min 30s'],
  [19, careful, '38min 48s'],
  [20, careful, '47min 20s'],
  [100, careful, '4h 6min 40s'],
  [101, careful, '4h 8min 43s'],
  [120, fixed, '3h'],
  [1, { ...fixed, intervaloMensagens: 45 }, '45s'],
])('a campaign to %i numbers with %j takes %s', (count, pace, duration) => {
  expect(durationAsRead(estimateCampaignDuration({ ...pace, numeros: Array(count).fill('') }))).toBe(duration)
})
