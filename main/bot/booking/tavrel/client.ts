import { config } from '../../../config.ts'

/** A status of failure, or an answer that cannot be read. Nothing of it is told: it may repeat a customer's password. */
class ServiceError extends Error {
  override name = 'ServiceError'
  status: number

  constructor(status: number) {
    super(`O serviço de agendamento respondeu com o status ${status}`)
    this.status = status
  }
}

/** Whether the service refuses the request itself; every other failure leaves open what has become of it. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof ServiceError && error.status >= 400 && error.status < 500

/** Nobody waits longer for an answer. */
const PATIENCE_MS = 30_000

/** Asks the booking service, which takes all values in the address. */
export async function askService<Answer>(
  request: `${'GET' | 'POST'} /api/${string}`,
  values: Record<string, string | number>,
  token?: string,
): Promise<Answer> {
  const [method, path] = request.split(' ')
  const address = new URL(`${config.PEXARO_BOOKING_URL}${path}`)
  for (const [name, value] of Object.entries(values)) address.searchParams.set(name, String(value))
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) }
  const response = await fetch(address, { method, headers, signal: AbortSignal.timeout(PATIENCE_MS) })
  const answer = (await response.json().catch(() => undefined)) as (Answer & Decision) | undefined
  // Other times on offer are a refusal of the time, whatever the status.
  if (!answer || (!response.ok && !answer.horarios_disponiveis)) throw new ServiceError(response.status)
  return answer
}

/** What the service says to a wish. */
export interface Decision {
  success?: boolean
  error?: string
  meet_link?: string | null
  horarios_disponiveis?: string[]
}

/**
 * Has the service change something, and gives what it says; undefined where it refuses the request itself. Answers get
 * lost, and what is asked for twice may be refused the second time: `isDone` then looks at what the service holds.
 */
export async function decide(
  request: `${'GET' | 'POST'} /api/${string}`,
  values: Record<string, string | number>,
  isDone: () => Promise<boolean>,
): Promise<Decision | undefined> {
  const [result] = await Promise.allSettled([askService<Decision>(request, values)])
  if (result.status === 'rejected') console.warn(`⚠️ ${request} falhou no Quendra:`, result.reason)
  else console.log(`📅 ${request}: o Quendra ${result.value.success ? 'aceitou' : 'não confirmou'}`)
  if (result.status === 'fulfilled' && result.value.success) return result.value
  if (await isDone()) return { success: true }
  if (result.status === 'fulfilled') return result.value
  if (isRefusal(result.reason)) return undefined
  throw result.reason
}
