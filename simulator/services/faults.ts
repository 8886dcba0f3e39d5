/*
 * Stands between a request and the service that keeps the records, and plays the failures planned
 * there. The first failure that fits is used up, then the request is either refused or answered,
 * and the reply may be delayed, made endless or withheld.
 */
import { STATUS_CODES } from 'node:http'
import { Readable } from 'node:stream'
import type { Failure } from './records.ts'
import { type Incoming, type RecordKeeper, Refusal, type Reply } from './service.ts'

/** Gives nothing where the line is cut. */
export async function answerFrom(keeper: RecordKeeper, request: Incoming): Promise<Reply | undefined> {
  const failure = nextFailure(keeper.records.fails, request)
  // Status 0 is not a refusal: the service does its work, and then the reply is dropped. Any other
  // status keeps the request from reaching the service.
  const { status, delay, overlooks, isEndless } = failure
  // Drops the named parameter, so the service answers as if it had not been sent.
  const query = Object.fromEntries(Object.entries(request.query).filter(([name]) => name !== overlooks))
  const reply = status ? refusal(keeper, request, failure) : answer(keeper, { ...request, query })
  if (delay) await new Promise(resolve => setTimeout(resolve, delay))
  if (isEndless) return { ...reply, body: Readable.from(withoutEnd()) }
  return status === 0 ? undefined : reply
}

function* withoutEnd(): Generator<Buffer> {
  // Yields 1 MiB of spaces at a time, so the reader has to be the one who stops.
  for (;;) yield Buffer.alloc(2 ** 20, ' ')
}

function nextFailure(failures: Failure[], { method, path, body = '' }: Incoming): Failure {
  // A failure without path or holds fits any request, since every text includes the empty one.
  // holds is looked for in the body as JSON.
  const position = failures.findIndex(
    failure => `${method} ${path}`.includes(failure.path ?? '') && JSON.stringify(body).includes(failure.holds ?? ''),
  )
  const failure = failures[position]
  // With times at 2, the first request leaves 1 and the second reaches 0 and removes the failure.
  // Without times it stays.
  if (failure?.times !== undefined && --failure.times <= 0) failures.splice(position, 1)
  return failure ?? {}
}

function refusal(keeper: RecordKeeper, request: Incoming, failure: Failure): Reply {
  const { status, reason, location, repeatsRequest } = failure
  const message = repeatsRequest ? JSON.stringify(request) : (failure.message ?? STATUS_CODES[status!] ?? '')
  const reply = keeper.refuse(new Refusal({ status, code: reason, message }), request)
  return location ? { ...reply, headers: { location } } : reply
}

function answer(keeper: RecordKeeper, request: Incoming): Reply {
  try {
    return keeper.answer(request)
  } catch (error) {
    // An unexpected error becomes a 500 in the service's own form instead of breaking off the
    // request.
    const refusal = error instanceof Refusal ? error : new Refusal({ status: 500, message: `Simulator: ${error}` })
    return keeper.refuse(refusal, request)
  }
}
