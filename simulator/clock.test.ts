import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'
import { MINUTE_MS } from '../shared/units.ts'
import { createClock } from './clock.ts'

/** Milliseconds of the real time. */
const stopwatch = performance.now.bind(performance)

async function serve(answer: RequestListener): Promise<string> {
  const server = createServer(answer).listen(0, '127.0.0.1')
  await new Promise(resolve => server.once('listening', resolve))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

function startClock(start: string) {
  const clock = createClock(start)
  onTestFinished(clock.clear)
  return clock
}

test('an hour passes with all that belongs to it: each request is answered before the next minute begins', async () => {
  const address = await serve(
    (_request, response) => void readFile(import.meta.filename).then(file => response.end(file)),
  )
  const clock = startClock('2027-01-04T10:00:00Z')
  const answered: number[] = []
  const interval = setInterval(async () => {
    const minute = new Date().getUTCMinutes()
    await (await fetch(address, { method: 'POST', body: 'x'.repeat(100_000) })).text()
    answered.push(minute === new Date().getUTCMinutes() ? minute : Number.NaN)
  }, MINUTE_MS)
  await clock.passes('59m')
  clearInterval(interval)
  expect(answered).toEqual(Array.from({ length: 59 }, (_, index) => index + 1))
  expect(clock.now().toISOString()).toBe('2027-01-04T10:59:00.000Z')
})

test('a busy computer makes nothing due before its time', async () => {
  const clock = startClock('2027-01-04T10:00:00Z')
  const end = stopwatch() + 500
  while (stopwatch() < end);
  await clock.rests()
  expect(clock.now().toISOString()).toMatch(/^2027-01-04T10:00:00.[01]/)
})

test('waits that follow each other end at their moments, also with files and programs at work between them', async () => {
  const clock = startClock('2027-01-04T10:00:00Z')
  const moments: string[] = []
  void (async () => {
    for (const pause of [300, 1500, 200]) {
      await new Promise(resolve => setTimeout(resolve, pause))
      await readFile(import.meta.filename)
      await promisify(execFile)(process.execPath, ['--eval', '"ffmpeg"; setTimeout(() => {}, 50)'])
      moments.push(new Date().toISOString().slice(17, 23))
    }
  })()
  await clock.passes(2000)
  expect(moments).toEqual(['00.300', '01.800', '02.000'])
})

test('a request that gets no answer at once is answered, or given up, when its time has come', async () => {
  const address = await serve(({ url }, response) => {
    if (url === '/slow') setTimeout(() => response.end('late'), MINUTE_MS)
  })
  const clock = startClock('2027-01-04T10:00:00Z')
  const outcomes: string[] = []
  const ask = (path: string, signal?: AbortSignal) =>
    fetch(address + path, { signal })
      .then(response => response.text())
      .then(text => outcomes.push(text))
      .catch(error => outcomes.push(error.cause?.code ?? error.name))
  void ask('/slow')
  void ask('/slow', AbortSignal.timeout(MINUTE_MS / 2))
  void ask('/never')
  await clock.passes('29s')
  expect(outcomes).toEqual([])
  await clock.passes('1s')
  expect(outcomes).toEqual(['TimeoutError'])
  await clock.passes('30s')
  expect(outcomes).toEqual(['TimeoutError', 'late'])
  await clock.passes('5m')
  expect(outcomes).toEqual(['TimeoutError', 'late', 'UND_ERR_HEADERS_TIMEOUT'])
})
