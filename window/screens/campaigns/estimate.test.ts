import { expect, test } from 'vitest'
import { durationAsRead, estimateCampaignDuration } from './estimate.ts'

const careful = { modoConservador: true, intervaloMensagens: 5, pausaAposMensagens: 1 }
const fixed = { modoConservador: false, intervaloMensagens: 30, pausaAposMensagens: 10 }

test.each([
  [25, fixed, '14min 30s'],
  [19, careful, '9min 30s'],
  [20, careful, '16min 30s'],
  [100, careful, '1h 32min 30s'],
  [101, careful, '1h 33min'],
  [120, fixed, '1h 12min'],
  [1, { ...fixed, intervaloMensagens: 45 }, '45s'],
])('a campaign to %i numbers with %j takes %s', (count, pace, duration) => {
  expect(durationAsRead(estimateCampaignDuration({ ...pace, numeros: Array(count).fill('') }))).toBe(duration)
})
