import * as v from 'valibot'
import { config } from '../../config.ts'
import { askJson, bareKey, entriesOf, isRefusal, type JsonService } from '../util/index.ts'
import { bare } from './document.ts'

const asaas: JsonService = {
  name: 'O Asaas',
  code: v.pipe(
    v.object({ errors: v.tupleWithRest([v.object({ code: v.string() })], v.unknown()) }),
    v.transform(({ errors: [{ code }] }) => code),
  ),
  isRepeatable: true,
}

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

export const isKeyRefused = (error: unknown): boolean => isRefusal(error) && [401, 403].includes(error.status)

/** A shop can have registered somebody several times. */
export async function customersWith(key: string, document: string): Promise<Customer[]> {
  const found = await list(key, 'customers', customer, { cpfCnpj: document })
  // Nobody may see another person's invoices, whatever the service answers.
  return found.filter(({ name, cpfCnpj }) => name && bare(cpfCnpj) === document)
}

export async function paymentsOf(key: string, { id }: Customer, status: 'OVERDUE' | 'PENDING'): Promise<Payment[]> {
  const found = await list(key, 'payments', payment, { customer: id, status })
  return found.filter(payment => payment.customer === id && payment.status === status)
}

/** The PIX code as a text, and the same as a picture in Base64; nothing where it cannot be had. */
export const pixOf = (key: string, { id }: Payment) => ifPossible(get(key, ['payments', id, 'pixQrCode'], pix))

/** The boleto's number, if it has one: the one that people type, or else the one for scanners. */
export async function boletoOf(key: string, { id }: Payment): Promise<string | undefined> {
  const numbers = await ifPossible(get(key, ['payments', id, 'identificationField'], boleto))
  return numbers?.identificationField || numbers?.barCode
}

/** A way of paying that is refused or fails costs only itself. */
async function ifPossible<T>(answer: Promise<T>): Promise<T | undefined> {
  try {
    return await answer
  } catch (error) {
    console.warn('⚠️ Uma forma de pagamento ficou de fora:', (error as Error).message)
    return undefined
  }
}

const LONGEST_PAGE = 100

async function list<Entry>(
  key: string,
  path: string,
  entry: v.GenericSchema<unknown, Entry>,
  filters: Record<string, string>,
): Promise<Entry[]> {
  const page = v.object({ data: v.array(entry), hasMore: v.optional(v.boolean()) })
  const ask = async (offset = 0) => {
    const query = { ...filters, limit: String(LONGEST_PAGE), offset: String(offset) }
    const { data, hasMore } = await get(key, [path], page, query)
    return { entries: data, next: hasMore && data.length > 0 ? offset + data.length : undefined }
  }
  const entries: Entry[] = []
  for await (const found of entriesOf(ask)) entries.push(found)
  return entries
}

function get<Answer>(
  key: string,
  path: string[],
  answer: v.GenericSchema<unknown, Answer>,
  query: Record<string, string> = {},
): Promise<Answer> {
  const address = `${config.PEXARO_ASAAS_URL}/${path.map(encodeURIComponent).join('/')}?${new URLSearchParams(query)}`
  const headers = { 'Content-Type': 'application/json', access_token: bareKey(key) }
  return askJson(asaas, address, answer, { headers })
}
