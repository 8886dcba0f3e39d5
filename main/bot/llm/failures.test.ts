import { expect, test } from 'vitest'
import { failureIn } from './failures.ts'

const openai = (type: string, code: string | null = null, message = '') => ({
  error: { message, type, param: null, code },
})
const google = (status: string, detail: object = {}, message = '') => ({
  error: { message, status, details: [detail] },
})
const xai = (error: string) => ({ code: 'Some resource has been exhausted', error })
const quota = (quotaId: string) => ({ violations: [{ quotaId }] })

test.each([
  // status, body, headers → what keeps the account from being answered, and the pause in seconds
  ['too many requests', 429, openai('requests', 'rate_limit_exceeded'), { 'retry-after': '20' }, 'service', 20],
  ['for a moment', 429, openai('rate_limit_error', 'slow_down'), { 'retry-after-ms': '250' }, 'service', 0.25],
  ['overloaded', 503, openai('service_unavailable_error', 'server_is_overloaded'), {}, 'service', 0],
  ['no money', 429, openai('insufficient_quota', 'credit_balance_exhausted'), {}, 'balance', 0],
  ['a limit of spending', 429, openai('requests', 'project_spend_limit_exceeded'), {}, 'balance', 0],
  ['a wrong key', 401, openai('invalid_request_error', 'invalid_api_key'), {}, 'key', 0],
  ['a country', 403, openai('request_forbidden', 'unsupported_country_region_territory'), {}, 'key', 0],
  ['a model that the key may not use', 403, openai('invalid_request_error', 'model_not_found'), {}, null, 0],
  ['a wrong request', 400, openai('invalid_request_error', 'invalid_value'), {}, null, 0],
  ['per minute', 429, google('RESOURCE_EXHAUSTED', { retryDelay: '17.5s' }), {}, 'service', 17.5],
  ['per day', 429, google('RESOURCE_EXHAUSTED', quota('GenerateRequestsPerDayPerProject')), {}, 'balance', 0],
  ['no credits', 402, google('RESOURCE_EXHAUSTED'), {}, 'balance', 0],
  ['no credits, until autumn', 429, google('', {}, 'Your prepayment credits are depleted.'), {}, 'balance', 0],
  ['billing off', 400, google('FAILED_PRECONDITION'), {}, 'balance', 0],
  ['overloaded', 503, google('UNAVAILABLE'), {}, 'service', 0],
  ['a wrong key', 400, google('INVALID_ARGUMENT', { reason: 'API_KEY_INVALID' }), {}, 'key', 0],
  ['a suspended key', 403, google('PERMISSION_DENIED'), {}, 'key', 0],
  [
    'per minute',
    429,
    xai('Too many requests for team 1. Requests per minute (actual/limit): 61/60'),
    {},
    'service',
    60,
  ],
  ['no allowance', 429, xai('Too many requests for team 1. (actual/limit): 0/0'), {}, 'balance', 0],
  ['no credits', 403, xai('Your team has used all available credits or reached its limit.'), {}, 'balance', 0],
  ['a wrong key', 400, xai('Incorrect API key provided: na***ys.'), {}, 'key', 0],
])('%s: %i %j', async (_, status, body, headers, trouble, seconds) => {
  const failure = await failureIn(Response.json(body, { status, headers: headers as Record<string, string> }))
  expect(failure).toEqual({ trouble, pauseMs: seconds * 1000 })
})
