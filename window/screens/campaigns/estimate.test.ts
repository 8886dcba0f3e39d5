import { expect, test } from 'vitest'
import { estimateCampaignDuration } from './estimate.ts'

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
  ['an interval at random', { ...fixed, intervaloMensagens: { min: 20, max: 40 } }, 2, 4 + 30],
])('the estimate counts %s', (_, pace, count, seconds) => {
  expect(estimateCampaignDuration(pace, count)).toBe(seconds * 1000)
})
