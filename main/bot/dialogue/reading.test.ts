import { expect, test } from 'vitest'
import { readingFrom } from './reading.ts'

test.each([
  ['05/01/2027', { answer: '05/01/2027' }],
  ['**15:00**.', { answer: '15:00' }],
  ['"DESISTE"', { none: 'givesUp' }],
  ['OUTRO.', { none: 'elsewhere' }],
  ['- OUTRO;', { none: 'elsewhere' }],
  ['CONFUSO', { none: 'unclear' }],
  ['', { none: 'unclear' }],
  ['**15:00**+', { answer: '15:00', asksMore: true }],
  ['não +.', { answer: 'não', asksMore: true }],
])('a model that writes %j has read %j', (reply, reading) => {
  expect(readingFrom(reply)).toEqual({ asksMore: false, ...reading })
})
