import { config } from '../../../config.ts'
import type { TavrelBusiness, TavrelService } from '../types.ts'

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
  const response = await fetch(address, { method, headers })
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
  if (result.status === 'fulfilled' && result.value.success) return result.value
  if (await isDone()) return { success: true }
  if (result.status === 'fulfilled') return result.value
  if (isRefusal(result.reason)) return undefined
  throw result.reason
}

interface BusinessAnswer {
  business?: (TavrelBusiness['dadosMasterTavrel'] & { holidays?: string[] | null })[]
  staffs?: TavrelBusiness['funcionariosDoMasterTavrel']
  working_days?: TavrelBusiness['dadosWorkingDaysMasterTavrel']
  working_times?: TavrelBusiness['dadosWorkingTimesMasterTavrel']
}

/** The business of an account, by its e-mail address. */
export async function findBusiness(email: string): Promise<TavrelBusiness | undefined> {
  const answer = await askService<BusinessAnswer>('GET /api/business', { id: email }).catch(error => {
    if (isRefusal(error)) return {} as BusinessAnswer
    throw error
  })
  const { business, staffs, working_days, working_times } = answer
  const dadosMasterTavrel = business?.[0]
  return (
    dadosMasterTavrel && {
      dadosMasterTavrel,
      funcionariosDoMasterTavrel: staffs ?? [],
      dadosWorkingDaysMasterTavrel: working_days ?? [],
      dadosWorkingTimesMasterTavrel: working_times ?? [],
      holidaysMasterTavrel: dadosMasterTavrel.holidays ?? [],
    }
  )
}

export async function findServices({ dadosMasterTavrel }: TavrelBusiness): Promise<TavrelService[]> {
  const { services } = await askService<{ services?: TavrelService[] }>('GET /api/services', {
    id: dadosMasterTavrel.email,
  })
  return services ?? []
}

interface CustomerAnswer {
  customers?: { id: string | number }[]
  error?: string
}

/** Who writes in a chat; undefined for a number that the service does not know. */
export async function findCustomer(chatId: string): Promise<{ id: string | number } | undefined> {
  const { customers, error } = await askService<CustomerAnswer>('GET /api/customer', { id: nationalNumber(chatId) })
  const customer = customers?.[0]
  if (!customer && error !== 'Customer not found')
    throw new Error('O serviço de agendamento não disse quem é o cliente')
  return customer
}

/** A customer's number as the service knows it: a Brazilian one without 55, and with the 9 that WhatsApp may leave out. */
export function nationalNumber(chatId: string): string {
  const [number] = chatId.split('@') as [string]
  const [, area, rest] = /^55(\d\d)(\d{8,9})$/.exec(number) ?? []
  return area && rest ? area + rest.padStart(9, '9') : number
}
