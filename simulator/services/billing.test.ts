/*
 * Checks the billing service over HTTP: order and paging, lookup by document, payment codes and
 * refusals. The services start once for the whole file and the records are replaced before the
 * first test; the tests only read them, so they can share them.
 */
import { afterAll, expect, test } from 'vitest'
import { startServices } from './index.ts'

const { addresses, billing, close } = await startServices()
afterAll(close)
// Both share a document, so a search that returned the deleted one would show.
billing.customers = [
  { id: 'cus_1', name: 'Ana', cpfCnpj: '12345678909' },
  { id: 'cus_2', name: 'Ana', cpfCnpj: '12345678909', deleted: true },
]
/**
 * Has no status or billingType; the service fills in PENDING and UNDEFINED.
 */
const payment = { customer: 'cus_1', value: 10, dueDate: '2027-01-10' }
// Twelve plain payments overflow the default page of ten. The last two are OVERDUE, which keeps
// them out of the count of pending ones.
billing.payments = [
  ...Array.from({ length: 12 }, (_, index) => ({ ...payment, id: `pay_${index + 1}` })),
  { ...payment, id: 'pay_card', billingType: 'CREDIT_CARD', status: 'OVERDUE' },
  { ...payment, id: 'pay_pix', billingType: 'PIX', status: 'OVERDUE', pix: false },
]

async function ask(path: string, headers: Record<string, string> = { access_token: 'key' }) {
  const response = await fetch(`${addresses.billing}/${path}`, { headers })
  const body = await response.text()
  // An empty body stays an empty string, since JSON.parse would throw on it.
  return { status: response.status, body: body && JSON.parse(body) }
}

test('payments come newest first, ten at a time', async () => {
  const { body } = await ask('payments?customer=cus_1&status=PENDING')
  expect(body).toMatchObject({ hasMore: true, totalCount: 12, data: { length: 10, 0: { id: 'pay_12' } } })
  // Skipping ten of twelve leaves the two oldest, and 10 + 100 is past the end, so hasMore is
  // false.
  expect((await ask('payments?status=PENDING&offset=10&limit=100')).body).toMatchObject({
    hasMore: false,
    data: [{ id: 'pay_2' }, { id: 'pay_1', invoiceNumber: '00000001' }],
  })
})

test('a customer is found by the bare document, and the removed one is not', async () => {
  expect((await ask('customers?cpfCnpj=12345678909')).body.data).toEqual([billing.customers[0]])
  expect((await ask('customers?cpfCnpj=123.456.789-09')).body.data).toEqual([])
})

test('a payment has the codes that belong to its way of paying', async () => {
  const pix = (await ask('payments/pay_1/pixQrCode')).body
  expect(pix).toMatchObject({
    payload: expect.stringMatching(/^000201/),
    encodedImage: expect.stringMatching(/^iVBORw0KGgo/),
  })
  expect((await ask('payments/pay_1/identificationField')).body).toMatchObject({
    identificationField: expect.stringMatching(/^\d{47}$/),
    barCode: expect.stringMatching(/^\d{44}$/),
  })
  // This payment carries pix: false, which is answered without a payload instead of being refused.
  expect((await ask('payments/pay_pix/pixQrCode')).body.payload).toBeUndefined()
})

/**
 * The code is compared exactly, the description just has to be a string.
 */
const code = (name: string) => ({ errors: [{ code: name, description: expect.any(String) }] })

// Undefined headers take the default key of ask, while an empty object sends no key at all. An
// empty string as body means that the refusal comes without one.
test.for([
  ['no key', 'customers', {}, 401, code('access_token_not_found')],
  ['an empty key', 'customers', { access_token: '' }, 401, ''],
  ['a key of another form', 'customers', { access_token: 'my key' }, 401, code('invalid_access_token_format')],
  ['a key of the test service', 'customers', { access_token: '$aact_hmlg_1' }, 401, code('invalid_environment')],
  ['an unknown path', 'invoices', undefined, 404, ''],
  ['an unknown payment', 'payments/pay_99/pixQrCode', undefined, 404, ''],
  ['an unknown filter', 'payments?cpfCnpj=12345678909', undefined, 400, code('invalid_cpfCnpj')],
  ['an empty document', 'customers?cpfCnpj=', undefined, 400, code('invalid_cpfCnpj')],
  ['a page of more than 100', 'payments?limit=101', undefined, 400, code('invalid_limit')],
  ['a PIX code for a card', 'payments/pay_card/pixQrCode', undefined, 400, code('invalid_action')],
  ['a boleto for a PIX payment', 'payments/pay_pix/identificationField', undefined, 400, code('invalid_action')],
] as const)('%s is refused', async ([, path, headers, status, body]) => {
  expect(await ask(path, headers)).toEqual({ status, body })
})
