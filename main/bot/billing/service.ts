import * as v from 'valibot'
import { config } from '../../config.ts'
import { bare } from './document.ts'

const text = v.nullish(v.string(), '')
const customer = v.object({ id: v.string(), name: text, cpfCnpj: text })
const payment = v.object({
  id: v.string(),
  customer: v.string(),
  status: v.string(),
  value: v.number(),
  /** "YYYY-MM-DD" */
  dueDate: v.string(),
  invoiceNumber: text,
  /** A page on which it can be paid. */
  invoiceUrl: text,
})
const pix = v.object({ payload: text, encodedImage: text })
const boleto = v.object({ identificationField: text, barCode: text })

export type Customer = v.InferOutput<typeof customer>
export type Payment = v.InferOutput<typeof payment>

/** The billing service refuses the shop's key. */
export class KeyRefused extends Error {
  override name = 'KeyRefused'
}

/** A shop can have registered somebody several times. */
export async function customersWith(key: string, document: string): Promise<Customer[]> {
  const found = await list(key, 'customers', customer, { cpfCnpj: document })
  // Whatever the service answers, nobody may see another person's invoices.
  return found.filter(({ name, cpfCnpj }) => name && bare(cpfCnpj) === document)
}

export async function paymentsOf(key: string, { id }: Customer, status: 'OVERDUE' | 'PENDING'): Promise<Payment[]> {
  const found = await list(key, 'payments', payment, { customer: id, status })
  return found.filter(payment => payment.customer === id && payment.status === status)
}

/** What a bank's application takes as a text, and the same as a picture in Base64; nothing where that cannot be had. */
export const pixOf = (key: string, { id }: Payment) => ifPossible(get(key, ['payments', id, 'pixQrCode'], pix))

/** The number of the boleto, if there is one: that for people, or else that for scanners. */
export async function boletoOf(key: string, { id }: Payment): Promise<string | undefined> {
  const numbers = await ifPossible(get(key, ['payments', id, 'identificationField'], boleto))
  return numbers?.identificationField || numbers?.barCode
}

/** Not every payment can be paid in every way: what is refused or fails costs only itself. */
async function ifPossible<T>(answer: Promise<T>): Promise<T | undefined> {
  try {
    return await answer
  } catch (error) {
    console.warn('⚠️ Uma forma de pagamento ficou de fora:', (error as Error).message)
    return undefined
  }
}

const LONGEST_PAGE = 100

async function list<Entry extends v.GenericSchema>(
  key: string,
  path: string,
  entry: Entry,
  filters: Record<string, string>,
): Promise<v.InferOutput<Entry>[]> {
  const schema = v.object({ data: v.array(entry), hasMore: v.optional(v.boolean()) })
  const entries: v.InferOutput<Entry>[] = []
  for (;;) {
    const query = { ...filters, limit: String(LONGEST_PAGE), offset: String(entries.length) }
    const { data, hasMore } = await get(key, [path], schema, query)
    entries.push(...data)
    if (!hasMore || data.length === 0) return entries
  }
}

/** Nobody waits longer for an answer. */
const PATIENCE_MS = 30_000

async function get<Answer extends v.GenericSchema>(
  key: string,
  path: string[],
  answer: Answer,
  query: Record<string, string> = {},
): Promise<v.InferOutput<Answer>> {
  // What cannot stand in a header would be repeated in the error.
  if (!/^[!-~]+$/.test(key.trim())) throw new KeyRefused('A chave do Asaas está vazia ou incompleta')
  const address = `${config.PEXARO_ASAAS_URL}/${path.map(encodeURIComponent).join('/')}?${new URLSearchParams(query)}`
  const headers = { 'Content-Type': 'application/json', access_token: key.trim() }
  const response = await fetch(address, { headers, signal: AbortSignal.timeout(PATIENCE_MS) })
  if (!response.ok) throw await failureOf(response)
  return v.parse(answer, await response.json())
}

const refusal = v.object({ errors: v.array(v.object({ code: v.string() })) })

async function failureOf(response: Response): Promise<Error> {
  const { output, success } = v.safeParse(refusal, await response.json().catch(() => undefined))
  const codes = success ? output.errors.map(({ code }) => code).join(', ') : 'sem código'
  const message = `O Asaas respondeu com o status ${response.status} (${codes})`
  return [401, 403].includes(response.status) ? new KeyRefused(message) : new Error(message)
}
