import type { AssistantTrouble } from '../../../shared/assistant.ts'
import { hasEnded, successorOf, usualFor } from '../../../shared/models.ts'
import { troubleIn } from './failures.ts'

const LONGEST_MESSAGE = 1000

/** What a model service, or the way to it, says has gone wrong: nothing of the request, which carries a key. */
export class ServiceError extends Error {
  override name = 'ServiceError'
  status?: number
  code?: string
  /** The field of the request that the service refuses. */
  param?: string
  /** What keeps the service from answering this account; null when only this request was refused. `service` passes. */
  trouble: AssistantTrouble | null

  constructor(cause: unknown) {
    const fault = cause as LibraryFault
    super(ownWords(fault).slice(0, LONGEST_MESSAGE))
    this.status = fault.status
    this.code = fault.code ?? codeOf(fault.cause)
    this.param = fault.param
    this.trouble = this.status ? troubleIn(this.status, `${fault.message} ${JSON.stringify(fault.error)}`) : 'service'
  }
}

/** Whether a service would have answered no other request either. */
export const isTrouble = (failure: unknown): boolean => failure instanceof ServiceError && failure.trouble !== null

/** The code of an answer without words. */
export const NO_WORDS = 'no_words'

/** Whether a service cannot be asked at this moment. One that gives no words has been asked, and may have none to give. */
export const isOutage = (failure: unknown): boolean =>
  failure instanceof ServiceError && failure.trouble === 'service' && failure.code !== NO_WORDS

interface LibraryFault {
  message: string
  status?: number
  code?: string
  param?: string
  /** The service's answer. */
  error?: string | { message?: string }
  cause?: LibraryFault
}

/** The client libraries wrap the service's message into one of their own, or pass the whole answer on as JSON. */
function ownWords({ message, error }: LibraryFault): string {
  const answer = error ?? errorIn(message)
  return (typeof answer === 'string' ? answer : answer?.message) ?? message
}

function errorIn(message: string): LibraryFault['error'] {
  try {
    return JSON.parse(message).error
  } catch {
    return undefined
  }
}

const codeOf = (cause?: LibraryFault): string | undefined => cause?.code ?? (cause && codeOf(cause.cause))

/** The model did not want to answer, and would not if it were asked again. */
export class Declined extends Error {
  override name = 'Declined'
}

/** The successors of the models that a service has refused, by the name that was asked for. */
const successors = new Map<string, string>()
/** Fields that models have refused, by the model. */
const refusals = new Map<string, Record<string, undefined>>()

/**
 * Sends a request to a model service. Where the service no longer knows the model, its successor answers; a refused
 * field that the request can do without is left out. Both are remembered, so that only the first request is sent twice.
 * A model that the key may not use gives way to the usual one.
 * `suit` gives a request what its model demands.
 */
export async function send<Request extends { model: string }, Answer>(
  request: Request,
  post: (request: Request) => Promise<Answer>,
  suit: (request: Request) => Request = request => request,
): Promise<Answer> {
  const model = successors.get(request.model) ?? request.model
  const suited = { ...suit({ ...request, model }), ...refusals.get(model) }
  try {
    return await post(suited)
  } catch (cause) {
    const error = new ServiceError(cause)
    const isRefused = isGone(model, error)
    const successor = isRefused && successorOf(model)
    const usual = isRefused && usualFor(model)
    const field = refusedField(suited, error)
    if (error.code === 'invalid_prompt') throw new Declined(error.message)
    if (successor) successors.set(request.model, successor)
    // Another account's key may be good for the model, and this one tomorrow.
    else if (usual) return send({ ...request, model: usual }, post, suit)
    else if (field) refusals.set(model, { ...refusals.get(model), [field]: undefined })
    else throw error
    return send(request, post, suit)
  }
}

const unknownModel = /\bmodels?\b.*(not exist|not found|no longer|not available|deprecated)|(invalid|unknown) model/i

/** What is wrong then is the line, the key, the balance or the number of requests. */
const noFaultOfTheModel = [0, 401, 402, 429]

/** How a service refuses a model whose last day has come is known only then. */
const isGone = (model: string, { status = 0, code, message }: ServiceError) =>
  code === 'model_not_found' ||
  ([400, 404, 410].includes(status) && unknownModel.test(message)) ||
  (hasEnded(model) && !noFaultOfTheModel.includes(status))

/** What a request can do without, and how the services name it. */
const dispensable: Record<string, RegExp> = {
  temperature: /temperature/i,
  reasoning: /reasoning\W?effort/i,
  reasoning_effort: /reasoning_?effort/i,
  thinkingConfig: /thinking/i,
}

function refusedField(request: object, { status, param, message }: ServiceError): string | undefined {
  if (status !== 400) return undefined
  const present = Object.entries(request).flatMap(([name, value]) => (value === undefined ? [] : name))
  return present.find(name => dispensable[name]?.test(param ?? message))
}
