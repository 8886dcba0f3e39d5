/*
 * Feeds very long, monotonous texts to each reader of customers' words and fails if one takes too
 * much computing time.
 */
import { expect, test } from 'vitest'
import { entryIn } from './entries.ts'
import { givesUpIn } from './giving-up.ts'
import { isGreeting } from './greetings.ts'
import { wantsToBeLeftAlone } from './left-alone.ts'
import { isCourtesy } from './plain-words.ts'
import { promisesMore, promisesPerson } from './promises.ts'
import { hasGotIt, isOnlyThanks } from './thanks.ts'
import { wantsNothing } from './wants-nothing.ts'
import { hesitates, holdsYes, yesOrNoIn } from './yes-and-no.ts'

// While an expression looks through a customer's 60,000 letters, nobody else gets an answer: one that begins anew at each
// of them takes seconds.

const readers = [
  ...[entryIn, givesUpIn, hasGotIt, hesitates, holdsYes, isCourtesy, isGreeting, isOnlyThanks],
  ...[promisesMore, promisesPerson, wantsNothing, wantsToBeLeftAlone, yesOrNoIn],
]

/**
 * Many of these are beginnings of what the readers look for, so that a match seems to start again
 * and again.
 */
const runs = [
  ...['a', 'é', '1', ' ', '\n', '"', '?', '. ', ', ', '-', 'a ', 'ei '],
  ...['já ', 'ya ', 'não ', 'não, ', 'sim ', 'obrigada ', 'já obrigad ', 'quero ', 'eu já ', 'the ', 'stop '],
  ...[
    'vou passar ',
    'a equipe vai ',
    'a sua pizza ',
    'seu pedido ',
    'team will ',
    'me tira da ',
    'chegou ',
    'oi ',
    'bom dia ',
    'tudo bem com voces ',
  ],
]

test.each(readers.map(read => [read.name, read] as const))('%s has soon read a text without end', (_, read) => {
  for (const run of runs) {
    // `repeat` drops the fraction: "vou passar " has 11 letters and is repeated 5454 times.
    const text = run.repeat(60_000 / run.length)
    // The additions change how the text begins and ends, so that a match may start well and fail
    // only at the end.
    for (const whole of [text, `já ${text}x`, `ya ${text} k`]) {
      // The thread's own computing time is measured, in microseconds, so a busy computer does not
      // fail the test; 200 below is in milliseconds.
      const start = process.threadCpuUsage()
      read(whole)
      const { user } = process.threadCpuUsage(start)
      expect(user / 1000, `${JSON.stringify(whole.slice(0, 20))}…`).toBeLessThan(200)
    }
  }
})
