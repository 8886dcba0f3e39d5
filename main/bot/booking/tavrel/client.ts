import * as v from 'valibot'
import { config } from '../../../config.ts'
import { askJson, type JsonService } from '../../util/index.ts'

export { isRefusal } from '../../util/index.ts'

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

export type Request = `${'GET' | 'POST'} /api/${string}`
export type Values = Record<string, string | number>

/** Asks Tavrel, which takes all values in the address. */
export function askService<Answer>(
  request: Request,
  values: Values,
  answer: v.GenericSchema<unknown, Answer>,
  token?: string,
): Promise<Answer> {
  const [method, path] = request.split(' ')
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(values)) query.set(name, String(value))
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) }
  const service = { ...tavrel, isRepeatable: isLookUp(request) }
  return askJson(service, `${config.PEXARO_BOOKING_URL}${path}?${query}`, answer, { method, headers })
}
