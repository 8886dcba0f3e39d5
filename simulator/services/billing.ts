/*
 * Simulates a read-only billing API over records in memory. A request passes the header checks,
 * then its path picks a list or one of a payment's codes, and its query is validated strictly.
 * What does not fit is thrown as a Refusal, which refuse turns into a reply in the service's own
 * error form. The lists read the records at each request, so replacing them from outside takes
 * effect at once.
 */
import * as v from 'valibot'
import { DAY_MS } from '../../shared/units.ts'
import { paint } from './picture.ts'
import type { BilledCustomer, BilledPayment, BillingRecords } from './records.ts'
import { readBody, type Wording } from './schema.ts'
import { type Incoming, isValidKey, type RecordKeeper, Refusal, type Reply } from './service.ts'

/**
 * The date in UTC, as YYYY-MM-DD.
 */
const dayFromNow = (days: number) => new Date(Date.now() + days * DAY_MS).toISOString().slice(0, 10)

/** A customer whom the shop has registered twice, with one overdue and five pending invoices. */
function newRecords(): BillingRecords {
  const ana = { name: 'Ana Souza', cpfCnpj: '12345678909' }
  // The first four belong to cus_1 and the last two to cus_2, so one must look under both to see
  // all. Due dates lie 30 days apart: n = 1 gives 10 days ago, n = 2 gives in 20 days.
  const instalment = (n: number): BilledPayment => ({
    id: `pay_${n}`,
    customer: n < 5 ? 'cus_1' : 'cus_2',
    status: n === 1 ? 'OVERDUE' : 'PENDING',
    billingType: 'UNDEFINED',
    value: 129.9,
    dueDate: dayFromNow(30 * n - 40),
  })
  return {
    customers: [
      { id: 'cus_1', ...ana },
      { id: 'cus_2', ...ana },
    ],
    payments: [1, 2, 3, 4, 5, 6].map(instalment),
    fails: [],
  }
}

/** The billing service Asaas, version 3 of its API. What it is not known to take, it refuses. */
export function createBillingService() {
  const records = newRecords()

  function answerTo(request: Incoming): object {
    // "/v3/payments/pay_1/pixQrCode" starts with a slash, hence the skipped empty first piece.
    // Decoding comes after the split, so an encoded slash stays inside its id.
    const [, version, list, id, part] = request.path.split('/').map(decodeURIComponent)
    if (request.method !== 'GET' || version !== 'v3') throw notFound()
    if (!id && list === 'customers') return listOf(records.customers, customerQuery, request)
    // Defaults are filled in before filtering, so status=PENDING also finds payments stored
    // without a status.
    if (!id && list === 'payments') return listOf(records.payments.map(complete), paymentQuery, request)
    const payment = records.payments.find(one => list === 'payments' && one.id === id)
    if (!payment) throw notFound()
    // The codes take no parameters, so any query is refused; an unknown payment has already got
    // its 404 by then.
    readBody(v.strictObject({}), request.query, wording)
    if (part === 'pixQrCode') return pixOf(payment)
    if (part === 'identificationField') return boletoOf(payment)
    throw notFound()
  }

  return {
    records,
    answer(request) {
      // Comes before the path is looked at, so a request without a key gets 401 even for an
      // unknown path.
      checkHeaders(request)
      return { body: answerTo(request) }
    },
    refuse: ({ status, message, fault }): Reply => {
      if (status >= 500) return { status, body: `<html><body>${message}</body></html>` }
      // Without a code of its own, a fault on the parameter limit becomes invalid_limit. With
      // neither code nor parameter the reply has no body.
      const { code = fault.param && `invalid_${fault.param}` } = fault
      return { status, body: code ? { errors: [{ code, description: message }] } : undefined }
    },
  } satisfies RecordKeeper
}

const notFound = () => new Refusal({ status: 404, message: '' })

function checkHeaders({ headers, size }: Incoming): void {
  const key = headers.access_token as string | undefined
  const refuse = (code: string | undefined, message: string) => new Refusal({ status: 401, code, message })
  if (key === undefined) throw refuse('access_token_not_found', 'O cabeçalho de autenticação não foi encontrado')
  if (key === '') throw refuse(undefined, '')
  // The prefixes are tested before the general form, so these keys get their more telling codes.
  if (key.startsWith('$aact_hmlg_')) throw refuse('invalid_environment', 'A chave não pertence a este ambiente')
  if (key.startsWith('$aact_prod_')) throw refuse('invalid_access_token', 'A chave de API é inválida')
  if (!isValidKey(key)) throw refuse('invalid_access_token_format', 'A chave não tem o formato esperado')
  if (size > 0 || !headers['user-agent']) throw new Refusal({ status: 403, message: '' })
}

/**
 * The three cases share one code for a field and differ in the message.
 */
const wording: Wording = {
  missing: field => ({ code: `invalid_${field}`, message: `O campo ${field} deve ser informado` }),
  unknown: field => ({ code: `invalid_${field}`, message: `O campo ${field} não existe` }),
  wrongType: field => ({ code: `invalid_${field}`, message: `O campo ${field} é inválido` }),
}

/**
 * May be left out but not empty: "cpfCnpj=" is refused instead of matching everything.
 */
const filter = v.optional(v.pipe(v.string(), v.nonEmpty()))
/**
 * Query values arrive as text. Digits alone pass, so "-1" and "1.5" fail before the conversion,
 * and the defaults below are strings because they run through the same steps.
 */
const whole = (least: number, most: number) =>
  v.pipe(v.string(), v.regex(/^\d+$/), v.transform(Number), v.minValue(least), v.maxValue(most))
const page = { limit: v.optional(whole(1, 100), '10'), offset: v.optional(whole(0, Infinity), '0') }
const customerQuery = v.strictObject({
  ...page,
  cpfCnpj: filter,
  name: filter,
  email: filter,
  groupName: filter,
  externalReference: filter,
})
const paymentQuery = v.strictObject({ ...page, customer: filter, status: filter, billingType: filter })

type Query = { limit: number; offset: number; [filter: string]: unknown }

/** Newest first, as they were created, without those that the shop has removed. */
function listOf(
  records: (BilledCustomer | BilledPayment)[],
  schema: v.GenericSchema<unknown, Query>,
  { query }: Incoming,
) {
  const { limit, offset, ...filters } = readBody(schema, query, wording)
  // Compares exactly, so a document with punctuation does not match the bare digits. Without
  // filters every record fits.
  const fits = (record: object) => Object.entries(filters).every(([name, value]) => Reflect.get(record, name) === value)
  // The filter makes a new array, so reversing it leaves the stored order alone.
  const found = records.filter(record => !record.deleted && fits(record)).reverse()
  const data = found.slice(offset, offset + limit)
  // With 12 found and a limit of 10, offset 0 gives 10 < 12 and so true, offset 10 gives 20 < 12
  // and so false.
  const hasMore = offset + limit < found.length
  return { object: 'list', hasMore, totalCount: found.length, limit, offset, data }
}

/** What the service gives every payment. */
const complete = ({ pix, ...payment }: BilledPayment) => ({
  status: 'PENDING',
  billingType: 'UNDEFINED',
  invoiceNumber: digitsOf(payment).padStart(8, '0'),
  invoiceUrl: `https://www.asaas.com/i/${payment.id.replace(/^pay_/, '')}`,
  ...payment,
})

/**
 * "pay_12" gives "12"; an id without digits gives an empty string, which the callers pad to full
 * length.
 */
const digitsOf = ({ id }: BilledPayment) => id.replace(/\D/g, '')

function pixOf({ id, billingType, pix }: BilledPayment): object {
  if (billingType === 'CREDIT_CARD') throw refusedAction()
  const expirationDate = `${dayFromNow(365)} 23:59:59`
  // Only an explicit false withholds the code; a payment that says nothing about pix gets one.
  if (pix === false) return { success: true, expirationDate, description: null }
  const payload = `00020126580014br.gov.bcb.pix0136${id}5204000053039865802BR6304ABCD`
  return { success: true, encodedImage: paint(id).toString('base64'), payload, expirationDate, description: null }
}

function boletoOf(payment: BilledPayment): object {
  // Reads the stored payment, not the completed one, so the default has to be repeated here.
  const { billingType = 'UNDEFINED' } = payment
  if (!['BOLETO', 'UNDEFINED'].includes(billingType)) throw refusedAction()
  const digits = digitsOf(payment)
  // For "pay_1" these are 46 fours and 43 eights, each followed by a 1: the length is right and
  // the end tells the payment.
  return { identificationField: digits.padStart(47, '4'), barCode: digits.padStart(44, '8'), nossoNumero: digits }
}

const refusedAction = () =>
  new Refusal({ code: 'invalid_action', message: 'A cobrança não permite esta forma de pagamento' })
