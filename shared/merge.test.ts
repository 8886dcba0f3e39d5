import { expect, test } from 'vitest'
import { mergeEdits } from './merge.ts'
import type { InstanceSettings } from './settings.ts'

const blacklist = (...numbers: string[]) => ({ BLACKLIST_DISPARO_INTELIGENTE: numbers })

test.each([
  // what happened                        what the window started from, the current record, what it saves, what comes of it
  ['an edit counts', { LANG: 'en' }, { LANG: 'en' }, { LANG: 'es' }, { LANG: 'es' }],
  ['an edit beats a newer value', { LANG: 'en' }, { LANG: 'pt' }, { LANG: 'es' }, { LANG: 'es' }],
  ['a newer value beats an old one', { LANG: 'en' }, { LANG: 'pt' }, { LANG: 'en' }, { LANG: 'pt' }],
  ['a key that came meanwhile stays', {}, { LANG: 'en' }, { ASAAS: true }, { ASAAS: true, LANG: 'en' }],
  ['a key that went meanwhile stays away', { LANG: 'en' }, {}, { LANG: 'en' }, {}],
  ['a key that the window took out is gone', { LANG: 'en' }, { LANG: 'en' }, {}, {}],
  [
    'an opt-out stays beside edits',
    blacklist('1', '2'),
    blacklist('1', '2', '3'),
    blacklist('2', '4'),
    blacklist('2', '4', '3'),
  ],
  ['a number that was taken off stays off', blacklist('1', '2'), blacklist('1', '2'), blacklist('2'), blacklist('2')],
  [
    'so it does when another window did it',
    blacklist('1', '2'),
    blacklist('2'),
    blacklist('1', '2', '3'),
    blacklist('2', '3'),
  ],
  ['typed twice is kept twice', blacklist('1'), blacklist('1'), blacklist('2', '2'), blacklist('2', '2')],
])('%s', (_, base, current, edited, merged) => {
  const result = mergeEdits(base as InstanceSettings, current as InstanceSettings, edited as InstanceSettings)
  expect(JSON.stringify(result)).toBe(JSON.stringify(merged))
})
