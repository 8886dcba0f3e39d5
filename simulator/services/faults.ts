import { STATUS_CODES } from 'node:http'
import { type Incoming, type RecordKeeper, Refusal, type Reply } from './service.ts'

/**
 * What goes wrong at a service that keeps records. The first entry that fits a request counts; one that says neither
 * `status` nor `delay` lets the request through: `[{ times: 2 }, { status: 503, times: 1 }]` fails the third one.
 */
export interface Failure {
  /** Only requests whose path contains this; it can begin with the method: "POST /www". */
  path?: string
  /** The answer in place of the usual one. 0 carries out the request and cuts the line: the answer is lost. */
  status?: number
  /** The service's own name for the failure, where it has several for one status. */
  reason?: string
  /** Milliseconds on the clock until the answer goes out. */
  delay?: number
  /** How many requests it meets; without it all of them. */
  times?: number
}

/** Gives nothing where the line is cut. */
export async function answerFrom(keeper: RecordKeeper, request: Incoming): Promise<Reply | undefined> {
  const { status, reason, delay } = nextFailure(keeper.records.fails, request)
  const reply = status ? keeper.refuse(failure(status, reason), request) : answer(keeper, request)
  if (delay) await new Promise(resolve => setTimeout(resolve, delay))
  return status === 0 ? undefined : reply
}

function nextFailure(failures: Failure[], { method, path }: Incoming): Failure {
  const position = failures.findIndex(failure => `${method} ${path}`.includes(failure.path ?? ''))
  const failure = failures[position]
  if (failure?.times !== undefined && --failure.times <= 0) failures.splice(position, 1)
  return failure ?? {}
}

const failure = (status: number, code?: string) => new Refusal({ status, code, message: STATUS_CODES[status] ?? '' })

function answer(keeper: RecordKeeper, request: Incoming): Reply {
  try {
    return keeper.answer(request)
  } catch (error) {
    const refusal = error instanceof Refusal ? error : new Refusal({ status: 500, message: `Simulator: ${error}` })
    return keeper.refuse(refusal, request)
  }
}
