import * as v from 'valibot'
import { persist } from '../../timing.ts'
import { placeToGo } from './redirect.ts'

/** A web service that answers in JSON. */
export interface JsonService {
  /** With its article: "O Google". */
  name: string
  /** Finds the service's own word for a failure in what it answers then. */
  code?: v.GenericSchema<unknown, string>
  /** The form of an answer that counts whatever its status. */
  anyway?: v.GenericSchema
  /** Its requests do no harm when they arrive twice: they go out again while they fail for a reason that may pass. */
  isRepeatable?: boolean
}

/** The failure of a request. It quotes neither the request nor its answer, which hold keys and passwords. */
export class RequestFailed extends Error {
  override name = 'RequestFailed'
  /** Missing where nobody answered. */
  status?: number
  /** The service's word for the failure, or the system's. */
  code?: string

  constructor(what: string, code?: string, status?: number) {
    super(code ? `${what} (${code})` : what)
    this.code = code
    this.status = status
  }
}

/** Whether a service has said no for good; every other failure leaves open what has become of the request. */
export function isRefusal(error: unknown): error is RequestFailed & { status: number } {
  const { status = 0, code = '' } = error instanceof RequestFailed ? error : {}
  return status >= 300 && status < 500 && status !== 429 && !/rateLimit/i.test(code)
}

/** For a request and its repetitions; nobody waits longer for an answer. */
const PATIENCE_MS = 30_000
const PAUSES_MS = [1000, 2000, 4000]
const MOST_BYTES = 4 * 2 ** 20
/** An answer that holds files may be as long as this. */
export const MOST_ANSWER_BYTES = 64 * 2 ** 20

/** Sends a request and checks its answer, which is no longer than `mostBytes`. */
export function askJson<Answer>(
  service: JsonService,
  address: string,
  answer: v.GenericSchema<unknown, Answer>,
  request: RequestInit = {},
  mostBytes = MOST_BYTES,
): Promise<Answer> {
  const signal = AbortSignal.timeout(PATIENCE_MS)
  const ask = async () => {
    const response = await send(service, address, { ...request, signal })
    const content = response.body ? parsed(String(await readWhole(response.body, mostBytes))) : undefined
    return checked(service, response, content, answer)
  }
  return persist(ask, service.isRepeatable ? PAUSES_MS : [], error => !isRefusal(error) && !signal.aborted)
}

const MOST_HOPS = 3

/** Follows a redirect only on the host that the request and its keys are for. */
async function send(service: JsonService, address: string, request: RequestInit, hops = MOST_HOPS): Promise<Response> {
  const response = await fetch(address, { ...request, redirect: 'manual' }).catch(({ cause, name }) => {
    // The error's message may hold the address or a header.
    throw new RequestFailed(`${service.name} não respondeu`, cause?.code ?? name)
  })
  const place = placeToGo(response, address)
  const { origin } = new URL(address)
  const isSafe = place && [origin, origin.replace(/^http:/, 'https:')].includes(new URL(place).origin)
  if (!isSafe || hops === 0) return response
  await response.body?.cancel()
  return send(service, place, request, hops - 1)
}

/** Reads an answer up to a limit, since nobody knows what a service sends. */
async function readWhole(answer: AsyncIterable<Uint8Array>, mostBytes: number): Promise<Buffer> {
  const chunks: Uint8Array[] = []
  let size = 0
  for await (const chunk of answer) {
    size += chunk.length
    if (size > mostBytes) throw new Error('A resposta do serviço é grande demais')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

/** Some failures come as a page, and some answers are empty. */
function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function checked<Answer>(
  { name, code, anyway }: JsonService,
  { ok, status }: Response,
  content: unknown,
  schema: v.GenericSchema<unknown, Answer>,
): Answer {
  if (!ok && !(anyway && v.is(anyway, content))) {
    const word = code && v.safeParse(v.pipe(code, v.regex(/^[a-z_]+$/i)), content)
    throw new RequestFailed(`${name} respondeu com o status ${status}`, word?.success ? word.output : undefined, status)
  }
  const answer = v.safeParse(schema, content)
  if (answer.success) return answer.output
  // The issue's own message quotes the answer.
  throw new RequestFailed(`${name} deu uma resposta ilegível`, v.getDotPath(answer.issues[0]) ?? undefined, status)
}
