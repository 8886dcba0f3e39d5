import * as v from 'valibot'
import { config } from '../../../config.ts'
import { askJson, isRefusal, type JsonService } from '../../util/index.ts'
import { type Decision, decision } from './records.ts'

const tavrel: JsonService = {
  name: 'O Quendra',
  // Other times on offer are a refusal of the time, and an empty list is an empty list.
  anyway: v.union([
    v.object({ horarios_disponiveis: v.array(v.unknown()) }),
    v.object({ appointments: v.array(v.unknown()) }),
  ]),
}

/** Tavrel makes appointments with a GET as well; its look-ups do no harm when they arrive twice. */
const isLookUp = (request: Request): boolean => request.startsWith('GET') && !request.endsWith('/create')

type Request = `${'GET' | 'POST'} /api/${string}`
type Values = Record<string, string | number>

/** Asks Tavrel, which takes all values in the address. */
export function askService<Answer>(
  request: Request,
  values: Values,
  answer: v.GenericSchema<unknown, Answer>,
): Promise<Answer> {
  const [method, path] = request.split(' ')
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(values)) query.set(name, String(value))
  const service = { ...tavrel, isRepeatable: isLookUp(request) }
  const headers = { 'Content-Type': 'application/json' }
  return askJson(service, `${config.PEXARO_BOOKING_URL}${path}?${query}`, answer, { method, headers })
}

/**
 * Has Tavrel change something, and gives its answer; undefined where it refuses the request itself. An answer may get
 * lost, and a second request be refused because of the first: without a yes, `isDone` looks at what Tavrel holds.
 */
export async function decide(
  request: Request,
  values: Values,
  isDone: () => Promise<boolean>,
  answer: v.GenericSchema<unknown, Decision> = decision,
): Promise<Decision | undefined> {
  const [result] = await Promise.allSettled([askService(request, values, answer)])
  if (result.status === 'rejected') console.warn(`⚠️ ${request} falhou no Quendra:`, result.reason)
  else console.log(`📅 ${request}: o Quendra ${result.value.success ? 'aceitou' : 'não aceitou'}`)
  if (result.status === 'fulfilled' && result.value.success) return result.value
  if (await isDone().catch(() => false)) return { success: true }
  if (result.status === 'fulfilled') return result.value
  if (isRefusal(result.reason)) return undefined
  throw result.reason
}
