import { STATUS_CODES } from 'node:http'
import type { Failure } from './records.ts'
import { type Incoming, type RecordKeeper, Refusal, type Reply } from './service.ts'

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
